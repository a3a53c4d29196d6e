#pragma once

#include <QObject>
#include <QVariantList>
#include <QtQml/qqmlregistration.h>

namespace vardel {

// The pictures that can be stamped onto a photo. Settings keep their names.
class Stencils : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    QML_SINGLETON
    Q_PROPERTY(QVariantList all READ all CONSTANT) // maps of name and text, in the order shown
public:
    static QVariantList all();
    Q_INVOKABLE static QString getSvgResourceByName(
        const QString &name); // the file; empty for an unknown name

    // What a photo keeps of a stencil: SVG text that fills whatever box it is shown in. Empty for an unknown
    // name.
    static QString configureSvgContent(const QString &name);
};

} // namespace vardel
