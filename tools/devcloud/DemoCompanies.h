#pragma once

#include <QDateTime>

#include <nlohmann/json.hpp>

#include "core/Json.h"

namespace vardel {

inline constexpr char DemoFingerprint[] = "dev";

// The records that the stand-in cloud holds from the start:
// "Acme Countertops" with three users and a dozen jobs, and "Birchwood Stone", where the demo account works,
// too, and which shares its sinks. Times count back from the first start. Ids and revisions are the same at
// every start.
std::vector<Json> demoRows(const QString &demoEmail, const QDateTime &firstStart);

} // namespace vardel
