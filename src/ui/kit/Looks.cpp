#include "ui/kit/Looks.h"

#include "core/Colors.h"

#include <QFile>

namespace vardel {

QColor Looks::shownEdgeColor(const QColor &stored, bool dark)
{
    return vardel::shownEdgeColor(stored, dark);
}

bool Looks::hasIcon(const QString &name)
{
    return !name.isEmpty() && QFile::exists(":/icons/" + name + ".svg");
}

} // namespace vardel
