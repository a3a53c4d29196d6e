#pragma once

#include "core/Units.h"
#include "session/settings/SettingsGroup.h"

#include <array>

namespace vardel {

class EdgeStyleSetEntity;

// The text shown for a format of export file names: 0 the job's reference, 1 its name.
QString exportFormatUsed(int format);

// What the templating page draws, with the edge styles that the user shows and hides.
class DesignerTemplateSettings : public SettingsGroup
{
public:
    static constexpr int kInvalidEdgeStyleId = -1;

    explicit DesignerTemplateSettings(std::span<const SettingRow> rows);

    bool isEdgeStyleShowing(int id) const { return edgeStylesShowing()(id); }
    // As it is now, for whoever asks for each element of a page.
    std::function<bool(int)> edgeStylesShowing() const;
    void toggleEdgeStyleShowing(int id);
    void clearEdgeStyleShowing(); // hides all
    void initializeVisibleEdgeStyles(const EdgeStyleSetEntity &styles);
    void resetAndUpdateEdgeStyleShowing(const EdgeStyleSetEntity &styles); // when a job opens
};

// How photos are shown, synchronised and taken.
class PhotoSettings : public SettingsGroup
{
public:
    using SettingsGroup::SettingsGroup;

    bool isSelectAllPhotos() const { return _isSelectAllPhotos; }
    void selectAllPhotos(bool all) // until the program ends
    {
        _isSelectAllPhotos = all;
        emit changed("SelectAllPhotos");
    }

private:
    bool _isSelectAllPhotos = false;
};

// The settings of this installation, stored in AppSettings.json.
class AppSettings : public QObject
{
    Q_OBJECT
public:
    AppSettings();

    SettingsGroup general, cloud, designer, designerLayout;
    DesignerTemplateSettings designerTemplate;
    SettingsGroup debug, hardware;
    PhotoSettings photo;

    SettingsGroup *group(const QString &name) const; // by its name in the file; null: there is none
    Units units() const;
    static bool isUnitKey(const QString &key);

    QByteArray content() const;
    void setContent(const QByteArray &text); // throws for text that is no settings file

signals:
    void saveWanted();

private:
    struct Named {
        const char *name;
        SettingsGroup *group;
    };
    std::array<Named, 8> groups() const;
};

} // namespace vardel
