#pragma once

#include "storage/AssetFiles.h"

#include <memory>

namespace vardel {

class Database;
class SystemBootstrap;
struct UserState;

// What every operation on stored records gets. Cheap to copy, so that a worker keeps the user it began with.
struct Store {
    explicit Store(
        Database &db, std::shared_ptr<const UserState> user = {},
        std::shared_ptr<const SystemBootstrap> system = {});

    Database &db;
    AssetFiles files; // beside the database
    std::shared_ptr<const UserState> user; // never null; without a signed-in user it may do nothing
    std::shared_ptr<const SystemBootstrap> system; // never null
};

} // namespace vardel
