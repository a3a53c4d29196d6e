#pragma once

#include <QObject>
#include <QVariant>
#include <QtQml/qqmlregistration.h>

namespace vardel {

class DesignerTemplateSettings;
class EdgeStyleSetEntity;

// Which edge styles the canvas shows, for the dialog that changes it.
class ShownEdgeStyles : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("for one dialog")
    Q_PROPERTY(QVariantList styles MEMBER _styles CONSTANT) // maps of id, name and color
    Q_PROPERTY(QList<int> shown READ shown NOTIFY changed)
public:
    ShownEdgeStyles(const QVariantList &styles, DesignerTemplateSettings &settings);

    QList<int> shown() const;
    Q_INVOKABLE void toggle(int id);
    Q_INVOKABLE void toggleAll(); // hides all if all are shown

signals:
    void changed();

private:
    const QVariantList _styles;
    DesignerTemplateSettings &_settings;
};

} // namespace vardel
