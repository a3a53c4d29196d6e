#pragma once

class QString;

namespace vardel {

bool isValidEmail(const QString &text);

} // namespace vardel
