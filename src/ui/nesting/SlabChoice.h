#pragma once

#include "model/entities/SlabProduct.h"
#include "session/DesignCommand.h"
#include "ui/designer/PagePicker.h"

#include <QPointer>
#include <QVariant>

namespace vardel {

class LayoutContext;
class NestingPageModel;

// The stone on which a command lays pieces, or of which it adds slabs: one that the layout knows or a new
// one. What is chosen stays with the settings of the command, also when the dialog is cancelled.
class SlabChoice : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("for one dialog")
    Q_PROPERTY(QVariantList products READ products NOTIFY changed) // maps of id, name, size and chosen
    Q_PROPERTY(QString name MEMBER _name WRITE setName NOTIFY changed)
    Q_PROPERTY(QStringList materials MEMBER _materials CONSTANT)
    Q_PROPERTY(int material MEMBER _material WRITE setMaterial NOTIFY changed) // place in that list
    Q_PROPERTY(QStringList thicknesses MEMBER _thicknesses CONSTANT) // the last one stands for any other
    Q_PROPERTY(int thickness MEMBER _thickness WRITE setThickness NOTIFY changed)
    Q_PROPERTY(bool isThicknessFree READ isThicknessFree NOTIFY changed) // it is any other
    Q_PROPERTY(double freeThickness READ freeThickness WRITE setFreeThickness NOTIFY changed)
    Q_PROPERTY(double width READ width WRITE setWidth NOTIFY changed)
    Q_PROPERTY(double height READ height WRITE setHeight NOTIFY changed)
    Q_PROPERTY(QString widthError READ widthError NOTIFY changed)
    Q_PROPERTY(QString heightError READ heightError NOTIFY changed)
    // How pieces are laid out
    Q_PROPERTY(bool isTemplate MEMBER _isTemplate NOTIFY changed) // slabs just as large as their pieces
    Q_PROPERTY(bool isClustered READ isClustered WRITE setClustered NOTIFY changed) // page by page
    Q_PROPERTY(bool hasSplashRow READ hasSplashRow WRITE setSplashRow NOTIFY changed)
    Q_PROPERTY(int count MEMBER _count NOTIFY changed) // of slabs to add
    Q_PROPERTY(bool isReady READ isReady NOTIFY changed) // nothing is missing or too large
    Q_PROPERTY(vardel::PagePicker *pages READ pages CONSTANT) // whose pieces are laid out
public:
    SlabChoice(NestingPageModel &page, std::shared_ptr<DesignCommand> command);

    Q_INVOKABLE void choose(const QString &id);
    Q_INVOKABLE void remove(const QString &id); // asks first
    Q_INVOKABLE void togglePages(); // none, or all without errors
    Q_INVOKABLE void confirm();

    // Puts the stone into the layout, unless it is there, and answers its id; none when the user cancelled.
    QString take();
    PagePicker *pages() { return &_pages; }
    int count() const { return _count; }

signals:
    void changed();

private:
    LayoutContext *layout() const;
    QVariantList products() const;
    const SlabProduct *findProduct(const QString &id) const;
    void show(const SlabProduct &product);
    void edit(); // what is shown is no longer one of the list
    SlabProduct product() const;
    void listPages();

    void setName(const QString &name);
    void setMaterial(int material);
    void setThickness(int thickness);
    bool isThicknessFree() const { return _thickness == int(_thicknesses.size()) - 1; }
    double freeThickness() const { return setting("thickness"); }
    void setFreeThickness(double centimeters);
    double width() const { return setting("width"); }
    void setWidth(double centimeters) { setSize("width", centimeters); }
    double height() const { return setting("height"); }
    void setHeight(double centimeters) { setSize("height", centimeters); }
    void setSize(const char *key, double centimeters);
    QString widthError() const { return errorOf(width()); }
    QString heightError() const { return errorOf(height()); }
    QString errorOf(double size) const;
    bool isClustered() const { return _command->getSetting<bool>("layoutClusterMode"); }
    void setClustered(bool isOn) { setOption("layoutClusterMode", isOn); }
    bool hasSplashRow() const { return _command->getSetting<bool>("reserveSplashMode"); }
    void setSplashRow(bool isOn) { setOption("reserveSplashMode", isOn); }
    void setOption(const char *key, bool isOn);
    bool isReady() const;
    double setting(const char *key) const { return double(_command->getSetting<float>(key)); }

    const QPointer<NestingPageModel> _page;
    const std::shared_ptr<DesignCommand> _command;
    QStringList _materials, _thicknesses;
    QString _id; // of the product shown; a new one has none in the layout
    QString _name;
    int _material = 0, _thickness = 0, _count = 1;
    bool _isTemplate = false, _isConfirmed = false;
    PagePicker _pages;
};

} // namespace vardel
