#pragma once
// What nearly every file uses, compiled once.
#include <QtCore/QtCore>
#include <QtWidgets/QtWidgets>
#include <array>
#include <functional>
#include <memory>
#include <optional>
#include <span>
#include <vector>

using namespace Qt::StringLiterals;
