#pragma once

#include "exchange/Exports.h"

namespace vardel {

ExportedFile pageJpg(const ExportJob &job, std::size_t page); // 300 dots per inch

} // namespace vardel
