/*
 * Holds the user's settings in named groups, each driven by a table of rows with keys, defaults
 * and, for some, a function that logs the value in its own way. Loading fills each group from JSON
 * and then applies the defaults; saving writes the groups back under the same names. The template
 * group also keeps two lists of edge style ids, which together decide which edges are in sight. A
 * wish to save that comes from a group is passed on by AppSettings.
 */
#include "session/settings/AppSettings.h"

#include "core/JsonText.h"
#include "core/TextOf.h"
#include "model/entities/EdgeStyleSetEntity.h"

#include <QSet>
#include <nlohmann/json.hpp>

namespace vardel {

namespace {

constexpr const char *kShow = "Hide|Show", *kEnable = "Disable|Enable", *kSide = "Left|Right";

// The three keys belong together, as decimal places and denominator mean something only along with
// the mode. The same spelling, odd capitals included, must stand in generalRows and isUnitKey.
Units unitsOf(const SettingsGroup &general)
{
    return Units::fromId(
        general.get<int>("uomMode"), general.get<int>("uoMDecimalPlaces"),
        general.get<int>("uomFractionalDenominator"));
}

void writeUnit(const SettingsGroup &general)
{
    const Units units = unitsOf(general);
    logEvent("App.Settings.General", {{"uomMode", units.system()}, {"Type", units.typeName()}});
}

void writeDenominator(const SettingsGroup &general)
{
    logEvent(
        "App.Settings.General",
        {{"uomMode", unitsOf(general).system()},
         {"Fractional Denominator", general.get<QString>("uomFractionalDenominator")}});
}

void writeDecimalPlaces(const SettingsGroup &general)
{
    logEvent(
        "App.Settings.General",
        {{"uomMode", unitsOf(general).system()},
         {"Decimal Places", general.get<QString>("uoMDecimalPlaces")}});
}

void writeSnapping(const SettingsGroup &layout)
{
    logInfo(
        "App.Settings", {},
        {{"DesignerLayout", "autoSnapShapeMode"},
         {layout.get<bool>("autoSnapShapeMode") ? "Enable" : "Disable", {}}});
}

void writeFileNameFormat(const SettingsGroup &layout)
{
    const QString format = exportFormatUsed(layout.get<int>("exportFileNameFormat"));
    logEvent("App.Settings.DesignerLayout", {{"exportFileNameFormat", format}});
}

void writeEdgeStyle(const SettingsGroup &drawn)
{
    logInfo("App.Settings", {}, {{"edgeStyleId", drawn.get<QString>("edgeStyleId")}});
}

// Only the given names are logged, in the order of the map's keys; the keys themselves are left
// out.
void writeDeviceNames(const SettingsGroup &hardware)
{
    QStringList names;
    for (const QVariant &name : hardware.get<QVariantMap>("renamedDevices"))
        names << name.toString();
    logEvent("App.Settings.Hardware", {{"renamedDevices", names.join(' ')}});
}

// A width of 1920 and a height of 1080 are logged as "1920x1080"; without a stored encoding only
// the "x" remains.
void writeVideoEncoding(const SettingsGroup &photo)
{
    const QVariantMap encoding = photo.get<QVariantMap>("DefaultVideoEncoding");
    const QString size = encoding["Width"].toString() + 'x' + encoding["Height"].toString();
    logEvent("App.Settings.Photo", {{"DefaultVideoEncoding", size}});
}

// The groups receive these tables as spans, which do not own the rows, so the tables have to live
// as long as the program. The keys also name the values in stored settings: a renamed key no
// longer finds what was saved under the old one. Rows with a function of their own have null in
// place of the value names.
const SettingRow generalRows[]
    = {{"uomMode", 0, nullptr, false, writeUnit},
       {"themeMode", 0, "Light|Dark"},
       {"audioEnabled", true, kEnable},
       {"hardwareDeviceNotConnectedWarningEnabled", true, kEnable},
       {"leftHanded", false, kEnable},
       {"uomFractionalDenominator", 16, nullptr, false, writeDenominator},
       {"uoMDecimalPlaces", 0, nullptr, false, writeDecimalPlaces},
       {"ShowNotWelcomeMessage", false, kShow}};

const SettingRow cloudRows[]
    = {{"daysToSynchronize", 45, ""}, {"credentialsUsed"}, {"autoLoginMode", false, "Disabled|Enabled"}};

const SettingRow designerRows[]
    = {{"autoBestFitMode", false, nullptr, true},
       {"edgeStyleLabels", true, kShow},
       {"edgeStyleSplashLabels", {}, kShow},
       {"uxJobProperties", {}, kShow},
       {"uxQuickActions", true, kShow},
       {"uxVisualHelpersMode", true, kShow},
       {"uxDesignerMode", 1, "Classic|Enhanced"},
       {"uxInteractionMode", 0, "Touch|Keyboard and Mouse"},
       {"uxQuickActionsLocation", 0, kSide},
       {"uxActionBarLocation", 1, kSide},
       {"uxActionBarSize", 1, "Expanded|Compact"},
       {"uxCommandBarLocation", 2, "Bottom|Bottom|Top|Bottom"},
       {"uxCommandBarJustification", 0, kSide},
       {"uxPreviewPopupLocation", 6,
        "UNKNOWN|UNKNOWN|UNKNOWN|UNKNOWN|Top Left|Bottom Left|Top Right|Bottom Right|UNKNOWN"},
       {"uxSizeFavorites", {}, nullptr, true},
       {"uxFloatFavorites", {}, nullptr, true}};

const SettingRow designerLayoutRows[]
    = {{"autoSnapShapeMode", true, nullptr, false, writeSnapping},
       {"geometryLayer", true, kShow},
       {"textLayer", true, kShow},
       {"dimensionLayer", true, kShow},
       {"seamShapeIssues", true, kShow, true},
       {"usePolyline", false, kEnable},
       {"layoutBar", true, kShow},
       {"exportFileNameFormat", 0, nullptr, false, writeFileNameFormat},
       {"alphaCamMode", {}, kShow},
       {"slabShapeReference", {}, kShow},
       {"summaryDetails", {}, kShow}};

const SettingRow designerTemplateRows[]
    = {{"contiguousBreaks", true, kShow},
       {"measuredPoints", true, kShow},
       {"dimensions", true, kShow},
       {"maxDimensions", {}, kShow},
       {"angles", true, kShow},
       {"radius", {}, kShow},
       {"calibrationProjection", {}, kShow},
       {"origins", {}, kShow},
       {"summaryDetails", {}, kShow},
       {"snapPoints", {}, kShow},
       {"drawingBar", {}, kShow},
       {"edgeStyleId", {}, nullptr, false, writeEdgeStyle}};

const SettingRow debugRows[] = {{"basicInfo", false}, {"advanceInfo", false}, {"undoRedoHistory", false},
                                {"elements", false},  {"BoundingBox", false}, {"enhancedLogging", false}};

const SettingRow hardwareRows[] = {{"renamedDevices", QVariantMap(), nullptr, false, writeDeviceNames}};

const SettingRow photoRows[]
    = {{"SortPhotosBy", 0,
        "Ascending|Descending|DateCreatedAscending|DateCreatedDescending|LastModifiedAscending|"
        "LastModifiedDescending"},
       {"GroupPhotosBy", 0, "Name|AssignedPage"},
       {"AssetSyncType", 3, "None|Thumbnails|Originals|Both"},
       {"DefaultCameraId", {}, ""},
       {"DefaultVideoEncoding", {}, nullptr, false, writeVideoEncoding},
       {"MultiSelect", {}, "", true}};

// An id belongs in one of the lists; should it be in both, showing wins. An empty showing list
// means that everything shows. kInvalidEdgeStyleId in it means that only the styles listed there
// show, and it also keeps the list from being empty when none is left.
constexpr const char *kShowing = "edgeStylesShowing", *kNotShowing = "edgeStylesNotShowing";

} // namespace

QString exportFormatUsed(int format)
{
    // The number comes from the settings and may be out of range, so it is checked before it
    // serves as an index: 2 gives "Unknown Format 2". A further key needs a wider check as well.
    static constexpr const char *keys[] = {"ExportFileNameFormatJobReference", "ExportFileNameFormatJobName"};
    return format == 0 || format == 1 ? textOf(keys[format]) : QString("Unknown Format %1").arg(format);
}

DesignerTemplateSettings::DesignerTemplateSettings(std::span<const SettingRow> rows)
    : SettingsGroup("DesignerTemplate", rows)
{
}

std::function<bool(int)> DesignerTemplateSettings::edgeStylesShowing() const
{
    const QList<int> showing = getArray<int>(kShowing), hidden = getArray<int>(kNotShowing);
    // A style in neither list is not offered to the user, as one that has left the set: its edges stay in
    // sight, or nobody would find them.
    const bool showsOthers = showing.isEmpty() || !showing.contains(kInvalidEdgeStyleId);
    // The function owns copies of both lists, so it outlives the settings but does not follow
    // later changes: ask for a new one after a toggle. With 1 and 2 showing and 3 hidden, 1 shows,
    // 3 does not, and an unlisted 9 does. Once kInvalidEdgeStyleId is among those showing, 9 is
    // out of sight too.
    return [showing = QSet<int>(showing.begin(), showing.end()),
            hidden = QSet<int>(hidden.begin(), hidden.end()), showsOthers](int id) {
        return showing.isEmpty() || showing.contains(id) || (showsOthers && !hidden.contains(id));
    };
}

void DesignerTemplateSettings::toggleEdgeStyleShowing(int id)
{
    QList<int> showing = getArray<int>(kShowing), hidden = getArray<int>(kNotShowing);
    if (showing.removeAll(id)) {
        // Remembered as hidden, not just dropped: otherwise resetAndUpdateEdgeStyleShowing would
        // take the style for a new one and show it again.
        hidden << id;
        if (showing.isEmpty())
            showing << kInvalidEdgeStyleId; // an empty list would show them all
    } else {
        showing << id;
        hidden.removeAll(id);
    }
    setArray(kNotShowing, hidden);
    setArray(kShowing, showing);
}

void DesignerTemplateSettings::clearEdgeStyleShowing()
{
    // The list must not be empty, as that would show everything. The hidden ones stay listed as
    // they were.
    setArray(kShowing, QList<int>{kInvalidEdgeStyleId});
}

// Takes the active styles only. If the set has none, the list stays empty and so hides nothing.
void DesignerTemplateSettings::initializeVisibleEdgeStyles(const EdgeStyleSetEntity &styles)
{
    QList<int> showing;
    for (const EdgeStyle &style : styles.styles())
        if (style.isActive)
            showing << style.styleId;
    setArray(kShowing, showing);
}

// Fits the lists to a set that may have changed, without undoing the user's choices. With 1 to 4
// active in the set, 1, 2 and 9 showing and 3 hidden, the result is 1, 2 and 4: the new style 4
// appears, 3 stays hidden and 9, which the set lacks, goes. The hidden list is not trimmed, so a
// hidden style that leaves the set and returns is still hidden.
void DesignerTemplateSettings::resetAndUpdateEdgeStyleShowing(const EdgeStyleSetEntity &styles)
{
    QList<int> showing = getArray<int>(kShowing);
    if (showing.isEmpty())
        return initializeVisibleEdgeStyles(styles);
    const QList<int> hidden = getArray<int>(kNotShowing);
    for (const EdgeStyle &style : styles.styles())
        if (style.isActive && !showing.contains(style.styleId) && !hidden.contains(style.styleId))
            showing << style.styleId;
    showing.removeIf([&](int id) { return !styles.getEdgeStyle(id); });
    if (showing.isEmpty())
        showing << kInvalidEdgeStyleId;
    setArray(kShowing, showing);
}

AppSettings::AppSettings()
    : general("General", generalRows)
    , cloud("Cloud", cloudRows)
    , designer("Designer", designerRows)
    , designerLayout("DesignerLayout", designerLayoutRows)
    , designerTemplate(designerTemplateRows)
    , debug("Debug", debugRows)
    , hardware("Hardware", hardwareRows)
    , photo("Photo", photoRows)
{
    // Defaults are loaded before the signals are connected, so that merely building the object
    // cannot ask for a save.
    setContent({});
    for (const Named &named : groups())
        connect(named.group, &SettingsGroup::saveWanted, this, &AppSettings::saveWanted);
}

// The one list that lookup, loading, saving and the signals go through: a new group has to be
// entered here, and the array size raised. The names are also the keys in the stored JSON. The
// cast lets const callers share the list with setContent, which changes the groups through these
// pointers.
std::array<AppSettings::Named, 8> AppSettings::groups() const
{
    auto *self = const_cast<AppSettings *>(this);
    return {{
        {"General", &self->general},
        {"Cloud", &self->cloud},
        {"Designer", &self->designer},
        {"DesignerLayout", &self->designerLayout},
        {"DesignerTemplate", &self->designerTemplate},
        {"Debug", &self->debug},
        {"Hardware", &self->hardware},
        {"Photo", &self->photo},
    }};
}

// The name must match exactly, case included; null if there is no such group.
SettingsGroup *AppSettings::group(const QString &name) const
{
    for (const Named &named : groups())
        if (name == named.name)
            return named.group;
    return nullptr;
}

Units AppSettings::units() const
{
    return unitsOf(general);
}

// Has to list just the keys that unitsOf reads, since units() depends on nothing else.
bool AppSettings::isUnitKey(const QString &key)
{
    return key == "uomMode" || key == "uoMDecimalPlaces" || key == "uomFractionalDenominator";
}

// Each group goes one level down, as in {"General": {"Settings": {...}}}, the same shape that
// setContent looks for.
QByteArray AppSettings::content() const
{
    Json json = Json::object();
    for (const Named &named : groups()) {
        if (named.group == &hardware)
            json["Settings"] = {{"Settings", Json::object()}}; // other programs expect it
        json[named.name] = {{"Settings", named.group->toJson()}};
    }
    return dumpJson(json);
}

// Replaces the content of all groups. A group that the text lacks is loaded from an empty object
// and so ends up with its defaults, and an empty text resets every group this way.
void AppSettings::setContent(const QByteArray &text)
{
    const Json json = SettingsGroup::parseFile(text);
    for (const Named &named : groups()) {
        const Json *group = findKey(json, named.name);
        const Json *storage = group ? findKey(*group, "Settings") : nullptr;
        named.group->load(storage ? *storage : Json::object());
        // Has to be asked before the defaults go in, as they would make a new group look like a
        // stored one.
        const bool isNew = named.group->isEmpty();
        named.group->applyDefaults();
        // The styles to show depend on a set and cannot stand in a row as a default. The built-in
        // set serves as a start; resetAndUpdateEdgeStyleShowing can later fit the list to another
        // one.
        if (isNew && named.group == &designerTemplate)
            designerTemplate.initializeVisibleEdgeStyles(EdgeStyleSetEntity::builtIn());
    }
}

} // namespace vardel
