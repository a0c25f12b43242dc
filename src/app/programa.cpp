#include "programa.h"

QString gCaminho;
