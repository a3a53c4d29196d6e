#pragma once

// The JSON type of the whole program: it keeps the order of keys and tells 2.0 from 2.
// Only .cpp files that read or write JSON include <nlohmann/json.hpp>; headers include this.
#include <nlohmann/json_fwd.hpp>

namespace vardel {

using Json = nlohmann::ordered_json;

} // namespace vardel
