#pragma once

#include <QDateTime>
#include <QStringList>

#include <nlohmann/json.hpp>

#include "core/Json.h"

namespace vardel {

// A record that the stand-in cloud holds from the start.
struct DemoRow {
    Json entity;
    QStringList roots; // it is asked below these, whatever its path says
};

inline constexpr char DemoFingerprint[] = "dev";

// "Acme Countertops" with its three users and a dozen jobs, whose times count back from the first start.
// Ids and revisions are the same at every start.
std::vector<DemoRow> demoCompany(const QString &demoEmail, const QDateTime &firstStart);

} // namespace vardel
