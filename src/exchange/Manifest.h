#pragma once

#include "exchange/Exports.h"

namespace vardel {

// Lists of pieces for the shop, to be signed off
ExportedFile jobManifestPdf(const ExportJob &job, std::size_t);
ExportedFile layoutManifestPdf(const ExportJob &job, std::size_t layout);
ExportedFile cutSheetPdf(
    const ExportJob &job, std::size_t layout); // backsplashes by the strips of their slabs

const char *whyNoCutSheet(const ExportJob &job, std::size_t layout); // see Export::Offer::whyNothing

} // namespace vardel
