#pragma once

#include "session/CommandRow.h"
#include "storage/Store.h"

#include <span>

namespace vardel {

class AppSettings;
class Cloud;
class HardwareManager;
class TaskQueue;
class UserSettings;

// What a session is built from. A worker gives its own one copies of the settings.
struct SessionServices {
    Store store;
    AppSettings &settings;
    UserSettings &userSettings;
    std::span<const CommandRow> commands;
};

// What main() builds once and hands down. All of it outlives every page and session.
struct Services : SessionServices { // the store is replaced whole when user or company change
    Cloud &cloud;
    HardwareManager &hardware;
    TaskQueue &work;
};

} // namespace vardel
