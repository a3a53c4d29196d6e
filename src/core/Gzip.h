#pragma once

#include <QByteArray>

#include <optional>

namespace vardel {

QByteArray gzip(const QByteArray &data);

// None when the data is no whole gzip stream or unpacks to more than the limit.
std::optional<QByteArray> gunzip(const QByteArray &data, qsizetype limit = 256 << 20);

} // namespace vardel
