#pragma once

#include "ui/designer/PagePicker.h"

namespace vardel {

class DetailsField;

// The pages of the open job, for a field that names some. Each pick counts at once.
class DetailsPagePicker : public PagePicker
{
    Q_OBJECT
    QML_ELEMENT
public:
    DetailsPagePicker();

    Q_INVOKABLE void show(vardel::DetailsField *field);

private:
    void take();

    DetailsField *_field = nullptr; // null while it is read
};

} // namespace vardel
