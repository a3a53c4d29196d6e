#pragma once

#include <QUuid>

namespace vardel {

// A random id for what lives in memory only. Whole pages are copied all the time, and QUuid::createUuid()
// asks the system for each one.
QUuid newId();

} // namespace vardel
