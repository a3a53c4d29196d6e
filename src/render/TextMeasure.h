#pragma once

#include "core/Rect.h"

#include <QFontMetricsF>
#include <QStringList>

namespace vardel {

// The box of a text on the page: letters of size 1 are a centimetre high. An empty font name is the usual
// font. Callable from any thread.
Rect measureText(const QString &text, float fontSize, const QString &fontName);

QStringList linesOf(const QString &text);
QSizeF sizeOf(const QStringList &lines, const QFontMetricsF &metrics);

} // namespace vardel
