#pragma once

#include "exchange/Exports.h"

namespace vardel {

// A page for saws and CAD programs, with a layer for each edge style
ExportedFile pageDxf(const ExportJob &job, std::size_t page);

} // namespace vardel
