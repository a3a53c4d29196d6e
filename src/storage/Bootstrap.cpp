/*
 * Reads the system, user and company records that lie in the entity table as JSON and builds from
 * them the state that a user works with. The three loading functions share one reader.
 * activateCompany and refreshUser go on from there: they work out the rights from capabilities,
 * features and relations, then read the edge-style sets with those rights. Each answer is a new
 * object, so a failure halfway leaves the state in use untouched. Releases and notices come from
 * the system record that is already loaded, without a query.
 */
#include "storage/Bootstrap.h"

#include "core/JsonText.h"
#include "core/Logger.h"
#include "model/entities/EdgeStyleSetEntity.h"
#include "storage/Database.h"
#include "storage/EdgeStyleSets.h"
#include "storage/Entities.h"
#include "storage/Request.h"
#include "storage/Store.h"
#include "storage/UserState.h"

namespace vardel::bootstrap {

namespace {

// Reads the record of this kind that belongs to `root`. Unavailable: it is there, but unreadable.
template <class Record>
Response<std::shared_ptr<const Record>> load(
    Database &db, EntityType type, QUuid root, const QString &missing)
{
    const auto text = db.value(
        "select attributes from entity where path = @Path and type_id = @TypeId",
        {{"@TypeId", int(type)}, {"@Path", formatCanonical(root)}});
    // A failed query gives no value at all, while a record that is not there gives a null one.
    // Only the second gets the caller's message.
    if (!text)
        return {RequestResult::Unavailable, entities::notRead().message};
    if (text->isNull())
        return {RequestResult::Invalid, missing};
    auto record = std::make_shared<Record>();
    // A damaged record counts as Unavailable, not as Invalid, so that callers can tell it from one
    // that was never there.
    if (!record->populate(text->toString().toUtf8()))
        return {RequestResult::Unavailable, "The stored record could not be read, please sync with cloud"};
    return std::shared_ptr<const Record>(std::move(record));
}

} // namespace

Response<std::shared_ptr<const SystemBootstrap>> loadSystem(Database &db)
{
    checkRequest("Bootstrap.LoadSystem");
    return load<SystemBootstrap>(
        db, EntityType::BootstrapSystem, CompanyBootstrap::SystemId,
        "Unable to load system data, please sync with cloud");
}

Response<std::shared_ptr<const UserState>> loadUser(Database &db, QUuid userId)
{
    checkRequest("Bootstrap.LoadUser");
    const auto user = load<UserBootstrap>(
        db, EntityType::BootstrapUser, userId, "Unable to load user data, please sync with cloud");
    if (!user)
        return user;
    auto state = std::make_shared<UserState>();
    // The first star opens the response, the second the shared record, which is copied. Company,
    // access and edge-style sets keep their defaults until activateCompany() fills them.
    state->user = **user;
    return std::shared_ptr<const UserState>(std::move(state));
}

Response<std::shared_ptr<const CompanyBootstrap>> queryCompany(Database &db, QUuid companyId)
{
    checkRequest("Company.QueryCompany");
    return load<CompanyBootstrap>(db, EntityType::BootstrapCompany, companyId, "Not found");
}

// Needs store.user and store.system to be loaded, as both are used without a check. No active
// company is needed: the company is passed in, so rights can be worked out before it is opened.
Response<Access> queryUserAccess(const Store &store, std::shared_ptr<const CompanyBootstrap> company)
{
    checkRequest("User.QueryUserAccess");
    const QList<UserCompany> &companies = store.user->user.companies;
    const auto membership = std::find_if(
        companies.begin(), companies.end(), [&](const UserCompany &c) { return c.id == company->id; });
    if (membership == companies.end())
        return {RequestResult::Unauthorized, "You don't belong to this company"};

    PermissionMap features = store.system->buildFeaturesFromCapabilitiesMap(membership->userCapabilities);
    // Both sides have to agree. If the capabilities give A and B and the company has B and C, only
    // B is left: C is not added.
    features.removeIf([&](auto feature) { return !company->features.contains(feature.key()); });
    QStringList granted;
    for (auto feature = features.cbegin(); feature != features.cend(); ++feature)
        granted << QStringLiteral("%1 %2").arg(feature.key()).arg(*feature);
    logDebug(
        "Dev",
        QStringLiteral("%1 at %2, features: %3")
            .arg(store.user->user.fullName(), membership->name, granted.join(',')));

    // From the user to the company, and on to the companies that it is related to.
    auto relations = store.db.list<Relation>(
        R"(with recursive chain(entity_id, with_entity_id, attributes, level) as (
               select entity_id, with_entity_id, attributes, 0 from relation
               where entity_id = @UserId and with_entity_id = @CompanyId
               union
               select r.entity_id, r.with_entity_id, r.attributes, chain.level + 1
               from relation r join chain on r.entity_id = chain.with_entity_id
               where chain.level < 32)
           select * from chain order by level desc)",
        {{"@UserId", store.user->user.id}, {"@CompanyId", company->id}});
    // Level 0 is the user's own relation to the company, and the farthest relations come first. As
    // the level is part of each row, union does not recognise a row that a circle such as A to B
    // to A brings back, so the limit of 32 is what ends the recursion. A failed read refuses
    // access instead of granting it without relations.
    if (!relations)
        return {RequestResult::Unauthorized, entities::notRead().message};
    // This has to happen before Access takes over the list.
    for (Relation &relation : *relations)
        relation.entityPermissions
            = store.system->buildEntityPermissionsFromCapabilitiesMap(relation.capabilities);
    return Access(store.db, std::move(company), std::move(features), std::move(*relations));
}

static Response<std::shared_ptr<const UserState>> userIn(
    const Store &store, std::shared_ptr<const CompanyBootstrap> company)
{
    const Response<Access> access = queryUserAccess(store, company);
    if (!access)
        return access;
    // Works on a copy, since others may hold the present state and it must survive a failure
    // below.
    auto state = std::make_shared<UserState>(*store.user);
    state->company = company;
    state->access = *access;
    // The copy brings along the sets read before. Left in, they would mix with those of the new
    // company, or appear twice after a refresh.
    state->edgeStyleSets.clear();

    // The query gets a temporary store around the new state, because the given store still has the
    // old company and rights.
    Response<std::vector<EdgeStyleSetEntity>> sets
        = edgeStyleSets::query(Store(store.db, state, store.system));
    if (!sets)
        return sets;
    for (EdgeStyleSetEntity &set : *sets)
        state->edgeStyleSets.push_back(std::make_shared<const EdgeStyleSetEntity>(std::move(set)));
    return std::shared_ptr<const UserState>(std::move(state));
}

Response<std::shared_ptr<const UserState>> activateCompany(
    const Store &store, std::shared_ptr<const CompanyBootstrap> company)
{
    // Opening the active company again reads nothing and logs nothing. To read its data anew, call
    // refreshUser().
    if (store.user->company && store.user->company->id == company->id)
        return store.user;
    auto user = userIn(store, company);
    if (user)
        logApp(
            "App.Session", "Company, Opened",
            {{"companyId", company->id.toString(QUuid::WithoutBraces)}, {"companyName", company->name}});
    return user;
}

Response<std::shared_ptr<const UserState>> refreshUser(const Store &store)
{
    if (!store.user->company)
        return store.user;
    // The company is looked up again by its id, since a synchronisation may have replaced the
    // record behind the object in memory.
    const auto company = queryCompany(store.db, store.user->company->id);
    if (!company)
        return company;
    return userIn(store, *company);
}

// Without cohorts it is for all.
static bool isForUser(const QList<QUuid> &cohorts, const UserState &user)
{
    // One match is enough, among the user's own cohorts or those of the active company. Without an
    // active company only the user's own count.
    const auto isIn = [&user](QUuid id) {
        return user.user.cohorts.contains(id) || (user.company && user.company->cohorts.contains(id));
    };
    return cohorts.isEmpty() || std::any_of(cohorts.begin(), cohorts.end(), isIn);
}

std::vector<SystemBootstrap::Release> availableReleases(const Store &store, const QString &appVersion)
{
    std::vector<SystemBootstrap::Release> found;
    for (const SystemBootstrap::Release &release : store.system->releases)
        if (release.targetId == SystemBootstrap::TargetId && release.isUpdateAvailable(appVersion)
            && isForUser(release.cohortIds, *store.user))
            found.push_back(release);
    // The arguments are swapped to put the newest first: 2.1 comes before 2.0 because 2.0 is
    // older. Equal versions keep their order from the system record.
    std::stable_sort(found.begin(), found.end(), [](const auto &a, const auto &b) {
        return isAppVersionOlder(b.latestVersion, a.latestVersion);
    });
    return found;
}

std::vector<SystemBootstrap::Notice> currentNotices(const Store &store)
{
    std::vector<SystemBootstrap::Notice> found;
    // Read once, so that all notices are measured against the same moment. Both ends of the period
    // belong to it: a notice from 100 to 200 shows at 100 and at 200, but not at 201. One without
    // a target is for every program.
    const qint64 now = ticksNow();
    for (const SystemBootstrap::Notice &notice : store.system->appNotices)
        if ((notice.targetId.isNull() || notice.targetId == SystemBootstrap::TargetId)
            && notice.activeFrom <= now && now <= notice.activeTo && isForUser(notice.cohortIds, *store.user))
            found.push_back(notice);
    std::stable_sort(
        found.begin(), found.end(), [](const auto &a, const auto &b) { return a.updatedAt > b.updatedAt; });
    return found;
}

} // namespace vardel::bootstrap
