#pragma once

#include "exchange/Exports.h"

namespace vardel {

ExportedFile slabPagesPdf(const ExportJob &job, std::size_t layout); // a page for each slab

} // namespace vardel
