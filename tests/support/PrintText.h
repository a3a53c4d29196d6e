#pragma once

#include <QDebug>
#include <QVariant>
#include <ostream>

// How a failing comparison shows texts, also those of properties: GoogleTest would print their bytes.
inline void PrintTo(const QString &text, std::ostream *out)
{
    *out << '"' << text.toStdString() << '"';
}
inline void PrintTo(const QVariant &value, std::ostream *out)
{
    *out << QDebug::toString(value).toStdString();
}
