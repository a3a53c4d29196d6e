/*
 * Finds out which cloud the program talks to by laying JSON files over one another. load() reads
 * the user's file first and, only when that gives no address, the installed one for the
 * environment over it. Remote support and support emails come from the plain installed file in
 * either case, and the label text falls back on it. mark() then turns the cloud's name into the
 * notice for the start.
 */
#include "app/CloudConfiguration.h"

#include "core/JsonText.h"
#include "core/Logger.h"

#include <QCoreApplication>
#include <QFile>
#include <QHash>

#include <nlohmann/json.hpp>

namespace vardel {

// What the file does not name stays as it is, and all of it when the file is broken.
static bool read(const QString &path, CloudConfiguration &result)
{
    QFile file(path);
    if (!file.open(QFile::ReadOnly))
        return !file.exists();
    const QByteArray text = file.readAll().trimmed();
    // load() creates the user's file empty, so an empty one is no error.
    if (text.isEmpty())
        return true;
    try {
        // All goes into a copy first. If the last entry is the text "yes" instead of a boolean,
        // get() throws, and a name read before it is dropped with the rest.
        CloudConfiguration configuration = result;
        const Json json = parseOutsideJson(text);
        if (const Json *name = findKey(json, "Name"))
            configuration.name = stringOf(*name);
        if (const Json *uri = findKey(json, "BaseUri")) {
            const QString address = stringOf(*uri);
            // Without the slash a relative path would replace the last segment: "jobs" on "/api"
            // gives "/jobs", on "/api/" it gives "/api/jobs". An empty address stays empty, as
            // load() tests for that.
            configuration.baseUri = address.isEmpty() || address.endsWith(u'/') ? address : address + u'/';
        }
        if (const Json *program = findKey(json, "RemoteSupport"))
            configuration.remoteSupport = stringOf(*program);
        if (const Json *emails = findKey(json, "SupportEmails"))
            configuration.supportEmails = variantOf(*emails).toMap();
        if (const Json *text = findKey(json, "LabelScanText"))
            configuration.labelText = stringOf(*text);
        if (const Json *resettable = findKey(json, "IsDatabaseResettable"))
            configuration.isDatabaseResettable = resettable->get<bool>();
        result = configuration;
        return true;
    } catch (const std::exception &error) {
        logException("App.Session", QStringLiteral("reading %1").arg(path), error);
        return false;
    }
}

CloudConfiguration CloudConfiguration::load(
    const QString &dataFolder, const QString &environment, QString installedFolder)
{
    if (installedFolder.isEmpty())
        installedFolder = QCoreApplication::applicationDirPath() + "/../share/vardel";
    CloudConfiguration configuration, installed;
    configuration.userFile = dataFolder + "/Settings/CloudSettings.json";
    QFile(configuration.userFile).open(QFile::Append); // there to be filled in
    configuration.isUserFileBroken = !read(configuration.userFile, configuration);
    read(installedFolder + "/CloudSettings.json", installed);
    // Kept aside, since the environment's file may replace it below.
    const QString labelText = configuration.labelText;
    if (configuration.baseUri.isEmpty())
        read(installedFolder + '/' + environment + "CloudSettings.json", configuration); // the rest stays
    configuration.labelText = labelText.isEmpty() ? installed.labelText : labelText;
    configuration.remoteSupport = installed.remoteSupport;
    configuration.supportEmails = installed.supportEmails;
    return configuration;
}

CloudConfiguration::Mark CloudConfiguration::mark() const
{
    using namespace std::chrono_literals;
    static const QHash<QString, Mark> kMarks{
        {"Dev Cloud", {"Cloud_Developer", 2s}},   {"Local", {"Cloud_Local", 2s}},
        {"Alpha Cloud", {"Cloud_Alpha", 5s}},     {"Test", {"Cloud_Test", 5s}},
        {"Production", {"Cloud_Production", 2s}}, {"TradeShow", {"Cloud_TradeShow", 5s}}};
    // A name that is not in the table gives an empty text and no time.
    return kMarks.value(name);
}

} // namespace vardel
