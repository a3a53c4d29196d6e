#pragma once

#include "exchange/Exports.h"

namespace vardel {

class LayoutEntity;
class ZipWriter;

// The drawings of a layout for saws: one for each slab, one with all of them, one with the pieces that lie on
// none. Without dimensions: the slabs only, as they are sawn; answers whether there are any.
bool addSawFiles(
    ZipWriter &zip, const QString &folder, const ExportJob &job, const LayoutEntity &layout,
    bool noDimensions, QStringList &missing);

ExportedFile sawFiles(const ExportJob &job, std::size_t layout); // all of them in an archive

} // namespace vardel
