#pragma once

#include "exchange/Exports.h"

namespace vardel {

// Archives with all that the user may share. What cannot be made is left out and named.
ExportedFile jobZip(const ExportJob &job, std::size_t);
std::size_t layoutForSaw(const ExportJob &job); // whose slabs lie in it
ExportedFile manufacturingZip(const ExportJob &job, std::size_t layout); // what the saw needs for one layout

} // namespace vardel
