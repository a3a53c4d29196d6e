#pragma once

#include <QByteArrayView>
#include <QString>

namespace vardel {

// The order in which people look for names: "photo 9" before "Photo 10", "Özil" among the O. Below 0 when the
// first one comes before the second.
int compareNames(const QString &first, const QString &second);
int compareUtf8Names(QByteArrayView first, QByteArrayView second); // in UTF-8, for long lists

} // namespace vardel
