#pragma once

#include <QMap>
#include <QString>

namespace vardel {

// Grants letters on a feature or on a kind of entity.
struct Permission {
    static constexpr char Create = 'c', Read = 'r', Update = 'u', Delete = 'd', Execute = 'e';

    int id = 0; // a FeatureType or an EntityType
    QString permissions; // letters, in any order; they may repeat
};

using PermissionMap = QMap<int, QString>; // by FeatureType or EntityType

enum class FeatureType : int {
    Client = 1,
    Laser = 2,
    Templating = 3,
    Organization = 4,
    Nesting = 5,
    SharePdf = 6,
    ShareExchange = 7,
    ShareZip = 8,
    ShareDxf = 9,
    HelpDesk = 10,
    Tickets = 11,
    Hardware = 12,
};

} // namespace vardel
