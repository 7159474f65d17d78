#pragma once
// Read once for the whole library: parsing these takes most of the time of a build.
#include <QQmlEngine>
#include <QQuickItem>
#include <QtCore>
#include <QtGui>
#include <chrono>
#include <functional>
#include <map>
#include <memory>
#include <nlohmann/json.hpp>
#include <optional>
#include <variant>
#include <vector>

#include <QCoroTask>
