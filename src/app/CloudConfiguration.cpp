#include "app/CloudConfiguration.h"

#include "core/JsonText.h"
#include "core/Logger.h"

#include <QCoreApplication>
#include <QFile>

#include <nlohmann/json.hpp>

namespace vardel {

// What the file does not name stays as it is.
static void read(const QString &path, CloudConfiguration &configuration)
{
    QFile file(path);
    if (!file.open(QFile::ReadOnly))
        return;
    const QByteArray text = file.readAll().trimmed();
    if (text.isEmpty())
        return;
    try {
        const Json json = parseOutsideJson(text);
        if (const Json *name = findKey(json, "Name"))
            configuration.name = stringOf(*name);
        if (const Json *uri = findKey(json, "BaseUri")) {
            const QString address = stringOf(*uri);
            configuration.baseUri = address.isEmpty() || address.endsWith(u'/') ? address : address + u'/';
        }
        if (const Json *program = findKey(json, "RemoteSupport"))
            configuration.remoteSupport = stringOf(*program);
        if (const Json *resettable = findKey(json, "IsDatabaseResettable"))
            configuration.isDatabaseResettable = resettable->get<bool>();
    } catch (const std::exception &error) {
        logException("App.Session", QStringLiteral("reading %1").arg(path), error);
    }
}

CloudConfiguration CloudConfiguration::load(const QString &dataFolder)
{
    CloudConfiguration configuration, installed;
    read(dataFolder + "/Settings/CloudSettings.json", configuration);
    read(QCoreApplication::applicationDirPath() + "/../share/vardel/CloudSettings.json", installed);
    if (configuration.baseUri.isEmpty())
        return installed;
    configuration.remoteSupport = installed.remoteSupport;
    return configuration;
}

} // namespace vardel
