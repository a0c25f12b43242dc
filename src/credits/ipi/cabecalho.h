#pragma once
#include "ipi.h"

// The credit's own row (010, 101).

// Until April 2007 the amount of a request was typed, and so it stays in the documents that rectify those.
bool RetificaAntesDeAbril2007();
