#pragma once

#include "exchange/Exports.h"

namespace vardel {

// Documents of a job's pages as drawn
ExportedFile pagePdf(const ExportJob &job, std::size_t page);
ExportedFile jobPdf(const ExportJob &job, std::size_t); // all pages
ExportedFile shopSheet(const ExportJob &job, std::size_t page); // with what was noted about the job

} // namespace vardel
