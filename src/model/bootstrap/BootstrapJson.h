#pragma once

#include "core/Logger.h"
#include "model/JsonMembers.h"
#include "model/bootstrap/Lookup.h"
#include "model/bootstrap/Permission.h"

// For the .cpp files of the records that the cloud keeps on the system, the user and the company.
namespace vardel {

inline void readValue(const Json &json, Lookup &l)
{
    readMembers(
        json, "id", l.id, "name", l.name, "isActive", l.isActive, "displayOrder", l.displayOrder, "fgColor",
        l.fgColor, "bgColor", l.bgColor, "emoji", l.emoji, "iconUrl", l.iconUrl);
}

inline void readValue(const Json &json, Permission &p)
{
    readMembers(json, "id", p.id, "permissions", p.permissions);
}

// Reads a whole record; false and a log entry when the text is unreadable.
template <class Record> bool readRecord(const QByteArray &text, Record &record)
{
    try {
        readValue(parseJson(text), record);
        return true;
    } catch (const std::exception &error) {
        logError("InternalError", QStringLiteral("Bootstrap record: ") + QString::fromUtf8(error.what()));
        return false;
    }
}

} // namespace vardel
