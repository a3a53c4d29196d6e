#pragma once

#include "storage/Response.h"

#include <QByteArray>
#include <QImage>

namespace vardel {

// A picture as photos are stored: both images are JPEG.
class PhotoFile
{
public:
    static Response<PhotoFile> read(const QString &path); // of a JPEG or PNG file; callable from any thread
    static PhotoFile of(const QImage &shot); // the same

    QByteArray original, thumbnail;
    bool isCutOff = false; // the file ends before its picture: the rest of that is grey
};

} // namespace vardel
