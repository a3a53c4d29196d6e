#pragma once

#include <QQuickImageProvider>
#include <QUrl>

namespace vardel {

// Small pictures of files, for QML. Qt would take a file for a texture or a drawing, whatever it is called,
// and end the program with a spoiled one.
class FilePictures : public QQuickImageProvider
{
public:
    FilePictures();

    static QUrl urlOf(const QString &path);

    QImage requestImage(const QString &id, QSize *fileSize, const QSize &largest) override;
};

} // namespace vardel
