#pragma once

#include "ui/photos/PhotoPicker.h"

namespace vardel {

class PhotoSettings;

// The photos of the open job in the order and groups that the settings say, with those that the user has
// selected: one, or any number while the settings allow several.
class PhotoBrowser : public PhotoPicker
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("the photos page has one")
public:
    PhotoBrowser(const JobContext &job, PhotoSettings &settings);

    Q_INVOKABLE void choose(int row); // by the user
    void selectFirst(); // when nothing is selected
    void update(); // after any change of photos or order

private:
    void onSetting(const QString &key);

    const JobContext &_job;
    PhotoSettings &_settings;
};

} // namespace vardel
