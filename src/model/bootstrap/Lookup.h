#pragma once

#include <QString>

namespace vardel {

// An entry of one of the many lists of choices that the cloud keeps.
struct Lookup {
    int id = 0;
    QString name;
    bool isActive = false;
    int displayOrder = 0;
    QString fgColor, bgColor, emoji, iconUrl;
};

} // namespace vardel
