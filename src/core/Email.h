#pragma once

#include <QString>

namespace vardel {

bool isValidEmail(const QString &address);

} // namespace vardel
