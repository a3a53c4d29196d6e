#include "devcloud/DemoCompanies.h"

#include "core/JsonText.h"
#include "model/bootstrap/CompanyBootstrap.h"
#include "model/entities/EdgeStyleSetEntity.h"

#include <QUuid>

namespace vardel {

namespace {

using enum EntityType;

enum Person { Moss, Ortiz, Adeyemi, Lund };
struct PersonRow {
    const char *firstName, *lastName, *email;
};
constexpr PersonRow People[] = {
    {"J.", "Moss", nullptr}, // the demo account
    {"L.", "Ortiz", "l.ortiz@vardel.example"},
    {"R.", "Adeyemi", "r.adeyemi@vardel.example"},
    {"K.", "Lund", "k.lund@vardel.example"},
};

enum Status { ToTemplate = 1, Templated, Approved };
struct StatusRow {
    Status id;
    const char *name, *color;
};
constexpr StatusRow Statuses[] = {
    {ToTemplate, "To template", "#FFD98200"},
    {Templated, "Templated", "#FF2F7FE0"},
    {Approved, "Approved", "#FF7A4FD0"},
};

// Countertops as closed outlines in inches, y down from the wall at the top; each corner names the edge style
// of the side that begins there.
enum Edge { Splash = 1, Wall = 2, Appliance = 3, Eased = 4, Cutout = 17 };
struct Corner {
    float x, y;
    Edge edge;
};
using Outline = std::vector<Corner>;
using Plan = std::vector<Outline>;

Outline box(float x, float y, float width, float height, Edge top, Edge right, Edge bottom, Edge left)
{
    return {{x, y, top}, {x + width, y, right}, {x + width, y + height, bottom}, {x, y + height, left}};
}
Outline opening(float x, float y, float width, float height)
{
    return box(x, y, width, height, Cutout, Cutout, Cutout, Cutout);
}

const Plan CornerKitchen = {
    {{0, 0, Wall},
     {123, 0, Appliance},
     {123, 25.5, Eased},
     {25.5, 25.5, Eased},
     {25.5, 98, Appliance},
     {0, 98, Wall}},
    opening(60, 4, 30, 17),
    box(153, 0, 36, 25.5, Wall, Eased, Eased, Appliance),
};
const Plan GalleyKitchen = {
    box(0, 0, 112, 25.5, Wall, Wall, Eased, Appliance),
    opening(46, 4, 30, 17),
    box(0, 67, 78, 25.5, Eased, Eased, Wall, Appliance),
};
const Plan Island = {box(0, 0, 96, 42, Eased, Eased, Eased, Eased), opening(36, 7, 24, 16)};
const Plan BarTop
    = {{{0, 0, Eased}, {84, 0, Eased}, {84, 15, Eased}, {15, 15, Wall}, {15, 38, Eased}, {0, 38, Eased}}};
const Plan Pantry
    = {{{0, 0, Wall}, {66, 0, Wall}, {66, 16, Eased}, {16, 16, Eased}, {16, 48, Appliance}, {0, 48, Wall}}};
const Plan Vanity = {box(0, 0, 61, 22, Splash, Splash, Eased, Eased), opening(22, 4, 17, 14)};
const Plan Laundry = {box(0, 0, 74, 25.5, Splash, Wall, Eased, Wall), opening(7, 4, 22, 17)};
const Plan WindowSill = {box(0, 0, 52, 7, Wall, Eased, Eased, Eased)};
const Plan Fireplace = {
    {{0, 0, Eased},
     {66, 0, Eased},
     {66, 48, Eased},
     {54, 48, Eased},
     {54, 12, Eased},
     {12, 12, Eased},
     {12, 48, Eased},
     {0, 48, Eased}},
    box(-5, 55, 76, 18, Wall, Eased, Eased, Eased),
};
const Plan GrillCounter = {
    box(0, 0, 38, 30, Eased, Appliance, Eased, Eased),
    box(70, 0, 56, 30, Eased, Eased, Eased, Appliance),
    opening(88, 7, 16, 15),
};
const Plan Reception
    = {{{0, 0, Wall}, {102, 0, Eased}, {102, 30, Eased}, {30, 30, Eased}, {30, 78, Eased}, {0, 78, Wall}}};

struct PageRow {
    const char *name;
    const Plan *plan;
};
struct JobRow {
    const char *name, *reference;
    Person who;
    int minutesAgo;
    Status status;
    std::vector<PageRow> pages;
    bool isPartners = false; // drawn with the edge styles of a partner shop
};
constexpr int Hour = 60, Day = 24 * Hour;
const std::vector<JobRow> AcmeJobs = {
    {"Miller kitchen",
     "A-104",
     Moss,
     12,
     Templated,
     {{"Kitchen", &CornerKitchen}, {"Island", &Island}, {"Window sill", &WindowSill}}},
    {"Okafor island and bar top",
     "A-117",
     Ortiz,
     Hour,
     Templated,
     {{"Island", &Island}, {"Bar top", &BarTop}}},
    {"Hartley master bath",
     "A-098",
     Moss,
     2 * Hour,
     Approved,
     {{"His vanity", &Vanity},
      {"Her vanity", &Vanity},
      {"Tub deck", &Laundry},
      {"Window sill", &WindowSill}}},
    {"14 Brook Lane, kitchen", "BL-14", Adeyemi, 4 * Hour, ToTemplate, {{"Kitchen", &GalleyKitchen}}},
    {"16 Brook Lane, kitchen", "BL-16", Adeyemi, 4 * Hour + 9, ToTemplate, {{"Kitchen", &GalleyKitchen}}},
    {"Petrov kitchen and pantry",
     "A-111",
     Ortiz,
     Day,
     Templated,
     {{"Kitchen", &CornerKitchen},
      {"Island", &Island},
      {"Bar top", &BarTop},
      {"Pantry", &Pantry},
      {"Window sill", &WindowSill}}},
    {"Castillo laundry room", "A-109", Moss, Day + 1, Approved, {{"Laundry", &Laundry}}},
    {"Unit 302, kitchen",
     "HV-302",
     Adeyemi,
     Day + 2,
     Templated,
     {{"Kitchen", &GalleyKitchen}, {"Bar top", &BarTop}}},
    {"Unit 304, kitchen",
     "HV-304",
     Adeyemi,
     Day + 3,
     Templated,
     {{"Kitchen", &GalleyKitchen}, {"Bar top", &BarTop}}},
    {"Whitfield fireplace surround", "A-087", Ortiz, 3 * Day, Approved, {{"Fireplace", &Fireplace}}},
    {"Nguyen outdoor kitchen",
     "A-101",
     Moss,
     4 * Day,
     ToTemplate,
     {{"Grill counter", &GrillCounter}, {"Bar top", &BarTop}, {"Serving island", &Island}},
     true},
    {"Dental clinic reception",
     "C-022",
     Ortiz,
     7 * Day,
     Templated,
     {{"Reception", &Reception},
      {"Exam room 1", &Laundry},
      {"Exam room 2", &Laundry},
      {"Staff kitchen", &GalleyKitchen},
      {"Restroom", &Vanity},
      {"Window sill", &WindowSill}}},
};

const std::vector<JobRow> BirchwoodJobs = {
    {"Harbor view, penthouse",
     "B-2031",
     Lund,
     35,
     Templated,
     {{"Kitchen", &CornerKitchen}, {"Island", &Island}, {"Powder room", &Vanity}}},
    {"Lindqvist kitchen", "B-2034", Moss, 3 * Hour, ToTemplate, {{"Kitchen", &GalleyKitchen}}},
    {"Old mill bistro", "B-2027", Lund, 2 * Day, Approved, {{"Bar top", &BarTop}, {"Counter", &Reception}}},
};

// The partner's own names and numbers for the edges of the plans
constexpr int PartnerNumbers = 20; // added to an Edge
const struct PartnerStyle {
    Edge edge;
    const char *name, *shortName, *color;
    int type;
} PartnerStyles[] = {
    {Splash, "Short splash", "SS", "#FFC2185B", kUnfinished | kSplash},
    {Wall, "Rough", "R", "#FFD98200", kUnfinished},
    {Appliance, "Flush polish", "FP", "#FF7A4FD0", kFinished},
    {Eased, "Eased edge", "EE", "#FF1F7370", kFinished},
    {Cutout, "Sink cut", "SC", "#FF5A5F8A", kFinished | kCutout},
};

struct CompanyRow {
    const char *name;
    std::vector<Person> people;
    const std::vector<JobRow> *jobs;
};
const CompanyRow Acme = {"Acme Countertops", {Moss, Ortiz, Adeyemi}, &AcmeJobs};
const CompanyRow Birchwood
    = {"Birchwood Stone", {Moss, Lund}, &BirchwoodJobs}; // shares sinks and edge styles with Acme
const CompanyRow *const Companies[] = {&Birchwood, &Acme}; // one works in the last first

// The same id for the same thing at every start.
QString idOf(const QString &thing)
{
    static const QUuid names("5e6f3d0c-2f0b-4c39-9d55-7a2e1b6c9a10");
    return QUuid::createUuidV5(names, thing).toString(QUuid::WithoutBraces);
}
QString hex(QString id)
{
    return id.remove('-');
}
std::string text(const QString &value)
{
    return value.toStdString();
}

Json permissions(const std::vector<int> &ids, const char *letters)
{
    Json list = Json::array();
    for (int id : ids)
        list.push_back({{"id", id}, {"permissions", letters}});
    return list;
}
std::vector<int> features()
{
    return {1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12};
}

Json partnerStyles()
{
    EdgeStyleSetEntity set;
    set.name = "Lakeside partner";
    std::vector<EdgeStyle> styles;
    for (const PartnerStyle &row : PartnerStyles) {
        EdgeStyle style = *EdgeStyleSetEntity::builtIn().getEdgeStyle(row.edge);
        style.styleId += PartnerNumbers;
        style.name = row.name;
        style.shortName = row.shortName;
        style.color = row.color;
        style.edgeType = row.type;
        style.import = {};
        style.export_.dxfLayerName = style.name.toUpper().replace(' ', '_');
        styles.push_back(style);
    }
    set.setStyles(styles);
    return parseJson(set.attributes());
}

Json elements(const Plan &plan, int firstStyle = 0)
{
    const auto point
        = [](const Corner &corner) { return Json{{"x", corner.x * 2.54F}, {"y", corner.y * -2.54F}}; };
    Json list = Json::array();
    for (const Outline &outline : plan)
        for (size_t i = 0; i < outline.size(); ++i)
            list.push_back(
                {{"origin", nullptr},
                 {"start", point(outline[i])},
                 {"end", point(outline[(i + 1) % outline.size()])},
                 {"type", "Line"},
                 {"isDeleted", false},
                 {"edgeStyle", firstStyle + int(outline[i].edge)}});
    return list;
}

QString userId(Person who)
{
    return idOf(People[who].lastName);
}

Json record(
    EntityType type, const QString &id, const QString &path, const QString &name, const Json &attributes,
    Person who, const QDateTime &at)
{
    const std::string time = text(at.toString(Qt::ISODateWithMs));
    const std::string user = text(userId(who));
    const std::string userName = std::string(People[who].firstName) + ' ' + People[who].lastName;
    return {
        {"id", text(id)},
        {"typeId", int(type)},
        {"path", text(path)},
        {"name", text(name)},
        {"description", ""},
        {"tags", ""},
        {"attributes", attributes},
        {"attachments", nullptr},
        {"version", "1"},
        {"status", 1},
        {"createdAt", time},
        {"createdBy", user},
        {"createdByName", userName},
        {"updatedAt", time},
        {"updatedBy", user},
        {"updatedByName", userName},
        // follows the content, so that a changed demo reaches those who know the old one
        {"revision", text(idOf(id + QString::fromStdString(attributes.dump())))}};
}

Json choices(std::initializer_list<const char *> names)
{
    Json list = Json::array();
    for (const char *name : names)
        list.push_back(
            {{"id", list.size() + 1}, {"name", name}, {"isActive", true}, {"displayOrder", list.size() + 1}});
    return list;
}

Json unitedStates()
{
    constexpr std::pair<const char *, const char *> states[]
        = {{"CA", "California"}, {"IL", "Illinois"}, {"MN", "Minnesota"}, {"NY", "New York"},
           {"OR", "Oregon"},     {"TX", "Texas"},    {"WI", "Wisconsin"}};
    Json list = Json::array();
    for (const auto &[code, name] : states)
        list.push_back({{"id", list.size() + 1}, {"countryId", 1}, {"code", code}, {"name", name}});
    return {{"id", 1},
            {"displayOrder", 1},
            {"code", "US"},
            {"name", "United States"},
            {"currencyCode", "USD"},
            {"states", list}};
}

Json systemAttributes()
{
    return {
        {"entityTypes", {{{"id", 2000}, {"externalStore", true}}, {{"id", 2001}, {"externalStore", true}}}},
        {"capabilities",
         {{{"id", 1},
           {"featurePermissions", permissions(features(), "crude")},
           {"entityPermissions", permissions({400, 401, 402, 403, 404, 405, 1000}, "crud")}}}},
        {"issueTypes", choices({"Fault", "Question", "Wish"})},
        {"issueSeverities", choices({"Stops work", "Slows work", "Cosmetic"})},
        {"issueWorkabilities", choices({"None", "Awkward", "Easy"})},
        {"issueOccurrences", choices({"Always", "Often", "Sometimes", "Once"})},
        {"countries", Json::array({unitedStates()})},
        {"database", {{"version", "1"}, {"fingerprint", DemoFingerprint}}}};
}

// The middle of the front lies on the origin: the setback is measured from the front edge.
Json sink(float width, float depth)
{
    return {
        {"dropInElement",
         {{"origin", {{"x", 0}, {"y", 0}}},
          {"start", nullptr},
          {"end", nullptr},
          {"type", "DropIn"},
          {"isDeleted", false},
          {"edgeStyle", int(Cutout)},
          {"elements", elements({opening(-width / 2, -depth, width, depth)})}}},
        {"favorite", false}};
}

Json companyAttributes(const CompanyRow &company, const QString &id, const QString &workId, const Json &users)
{
    Json statuses = Json::array();
    for (const StatusRow &status : Statuses)
        statuses.push_back(
            {{"id", int(status.id)},
             {"displayOrder", int(status.id)},
             {"name", status.name},
             {"bgColor", status.color},
             {"fgColor", "#FF000000"},
             {"isActive", true},
             {"entityPermissions", permissions({400, 401, 402}, "crud")}});
    const Json staging
        = {{"id", text(idOf("staging"))}, {"addressType", 3}, {"city", "Shop, gate 2"}, {"color", "2E7D32"}};
    return {
        {"id", text(id)},
        {"name", company.name},
        {"features", features()},
        {"users", users},
        {"addresses", Json::array({staging})},
        {"rootContainers", {{{"id", text(workId)}, {"entityTypeId", int(ContainerWork)}, {"name", "Work"}}}},
        {"jobStatuses", statuses}};
}

class Demo
{
public:
    Demo(const QString &email, const QDateTime &firstStart)
        : _email(email)
        , _firstStart(firstStart)
    {
        add(BootstrapSystem, idOf("system"), formatCanonical(CompanyBootstrap::SystemId), "System",
            systemAttributes());
        for (Person who : {Moss, Ortiz, Adeyemi, Lund})
            addUser(who);
        for (const CompanyRow *company : Companies)
            addCompany(*company);
        addSharedSinks();
        addSharedStyles();
    }

    std::vector<Json> rows;

private:
    void add(
        EntityType type, const QString &id, const QString &path, const QString &name, const Json &attributes)
    {
        rows.push_back(record(type, id, path, name, attributes, Moss, _firstStart.addDays(-365)));
    }
    void addRelation(const QString &id, const QString &withId, const std::vector<int> &capabilities = {1})
    {
        add(Relation, idOf("relation of " + id + withId), hex(id) + '.' + hex(withId), {},
            {{"capabilities", capabilities}});
    }
    Json user(Person who) const
    {
        const PersonRow &person = People[who];
        return {
            {"id", text(userId(who))},
            {"email", person.email ? person.email : text(_email)},
            {"firstName", person.firstName},
            {"lastName", person.lastName}};
    }

    void addUser(Person who)
    {
        const QString id = userId(who), name = QString(People[who].firstName) + ' ' + People[who].lastName;
        Json attributes = user(who);
        attributes["cohorts"] = attributes["companies"] = Json::array();
        for (const CompanyRow *company : Companies) {
            if (std::ranges::find(company->people, who) == company->people.end())
                continue;
            attributes["companies"].push_back(
                {{"id", text(idOf(company->name))},
                 {"name", company->name},
                 {"companyTypes", Json::array()},
                 {"companyCohorts", Json::array()},
                 {"userCapabilities", {1}}});
            addRelation(id, idOf(company->name));
        }
        add(BootstrapUser, idOf("record of " + id), hex(id), name, attributes);
        add(User, id, {}, name, Json::object());
    }

    void addCompany(const CompanyRow &company)
    {
        const QString id = idOf(company.name), name = company.name, path = hex(id);
        const QString work = idOf("work of " + name), styleSet = idOf("styles of " + name);
        Json users = Json::array();
        for (Person who : company.people)
            users.push_back(user(who));
        Json styles = parseJson(EdgeStyleSetEntity::builtIn().attributes());
        styles["name"] = "Shop standard";

        add(BootstrapCompany, idOf("record of " + name), path, name,
            companyAttributes(company, id, work, users));
        add(Company, id, {}, name, Json::object());
        add(ContainerWork, work, path, "Work", Json::object());
        add(ContainerDropins, idOf("drop-ins of " + name), path, "Our drop-ins", {{"name", "Our drop-ins"}});
        add(EdgeStyleSet, styleSet, path, "Shop standard", styles);
        const QString partners = idOf("partner styles of " + name);
        if (&company == &Acme)
            add(EdgeStyleSet, partners, path, "Lakeside partner", partnerStyles());
        for (const JobRow &job : *company.jobs)
            addJob(job, path + '.' + hex(work), job.isPartners ? partners : styleSet);
    }

    void addJob(const JobRow &job, const QString &path, const QString &styleSet)
    {
        const QDateTime at = _firstStart.addSecs(-60 * job.minutesAgo);
        const QString id = idOf(job.reference);
        Json pages = Json::array();
        for (const PageRow &page : job.pages) {
            const QString pageId = idOf(QString(job.reference) + '/' + page.name);
            pages.push_back(text(pageId));
            const Json attributes
                = {{"name", page.name},
                   {"elements", elements(*page.plan, job.isPartners ? PartnerNumbers : 0)},
                   {"isNonCalibratedDocument", true}};
            rows.push_back(record(Drawing, pageId, path + '.' + hex(id), page.name, attributes, job.who, at));
        }
        const Json attributes
            = {{"reference", job.reference},
               {"jobStatusId", int(job.status)},
               {"edgeStyleSetId", text(styleSet)},
               {"documentSequence", pages}};
        rows.push_back(record(Job, id, path, job.name, attributes, job.who, at));
    }

    void addSharedSinks()
    {
        const QString birchwood = idOf(Birchwood.name), sinks = idOf("shared sinks");
        add(ContainerSharedDropins, sinks, hex(birchwood), "Sinks", {{"name", "Sinks"}});
        const QString path = hex(birchwood) + '.' + hex(sinks);
        add(Dropin, idOf("sink 30"), path, "Single bowl 30 x 17", sink(30, 17));
        add(Dropin, idOf("sink 17"), path, "Vanity bowl 17 x 14", sink(17, 14));
        addRelation(idOf(Acme.name), sinks);
    }

    void addSharedStyles()
    {
        const QString birchwood = idOf(Birchwood.name), shared = idOf("shared styles");
        add(ContainerSharedConfig, shared, hex(birchwood), "Styles for partners", Json::object());
        EdgeStyleSetEntity set = EdgeStyleSetEntity::builtIn();
        set.name = "Birchwood for partners";
        std::vector<EdgeStyle> styles = set.styles();
        for (EdgeStyle &style : styles)
            if (style.styleId == Eased)
                style.color = "#FF8A4B00";
        set.setStyles(styles);
        add(EdgeStyleSet, idOf("shared style set"), hex(birchwood) + '.' + hex(shared), set.name,
            parseJson(set.attributes()));
        addRelation(idOf(Acme.name), shared);
        addRelation(idOf(Acme.name), birchwood, {}); // only its name
    }

    QString _email;
    QDateTime _firstStart;
};

} // namespace

std::vector<Json> demoRows(const QString &demoEmail, const QDateTime &firstStart)
{
    return Demo(demoEmail, firstStart).rows;
}

} // namespace vardel
