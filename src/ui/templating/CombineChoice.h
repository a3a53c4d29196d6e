#pragma once

#include "ui/designer/PagePicker.h"

namespace vardel {

// Which pages to combine into the one shown, and how.
class CombineChoice : public PagePicker
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("for one dialog")
    Q_PROPERTY(bool deletesPages MEMBER deletesPages NOTIFY optionsChanged)
    Q_PROPERTY(bool includesCapturedPoints MEMBER includesCapturedPoints NOTIFY optionsChanged)
public:
    explicit CombineChoice(const DrawingList &pages)
        : PagePicker(pages, false)
    {
    }

    bool deletesPages = false; // those picked, once they are combined
    bool includesCapturedPoints = false;

signals:
    void optionsChanged();
};

} // namespace vardel
