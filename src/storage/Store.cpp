/*
 * Fills the bundle that storage operations take: a null user or system is replaced by a
 * default-made object, so readers can dereference either unchecked.
 */
#include "storage/Store.h"

#include "model/bootstrap/SystemBootstrap.h"
#include "storage/Database.h"
#include "storage/UserState.h"

namespace vardel {

Store::Store(
    Database &db, std::shared_ptr<const UserState> user, std::shared_ptr<const SystemBootstrap> system)
    : db(db)
    , files(db.dataFolder())
    , user(user ? std::move(user) : std::make_shared<const UserState>())
    , system(system ? std::move(system) : std::make_shared<const SystemBootstrap>())
{
}

} // namespace vardel
