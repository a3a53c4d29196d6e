#pragma once

#include "exchange/Exports.h"

namespace vardel {

// Archives with all that the user may share. What cannot be made is left out and named.
ExportedFile jobZip(const ExportJob &job, std::size_t);
ExportedFile manufacturingZip(const ExportJob &job, std::size_t layout); // what the saw needs for one layout

} // namespace vardel
