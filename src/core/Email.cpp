#include "core/Email.h"

#include <QRegularExpression>
#include <QUrl>

namespace vardel {

bool isValidEmail(const QString &text)
{
    constexpr qsizetype kLongest = 320;
    // A quoted local part or one of letters, digits and signs, then an address in brackets or a host.
    static const QRegularExpression pattern(
        R"re(^(?(?=")(".+?(?<!\\)"@)|(([0-9a-z]((\.(?!\.))|[-!#\$%&'\*\+/=\?\^`\{\}\|~\w])*)(?<=[0-9a-z])@)))re"
        R"re((?(?=\[)(\[(\d{1,3}\.){3}\d{1,3}\])|(([0-9a-z][-0-9a-z]*[0-9a-z]*\.)+[a-z0-9][\-a-z0-9]{0,22}[a-z0-9]))\z)re",
        QRegularExpression::CaseInsensitiveOption | QRegularExpression::UseUnicodePropertiesOption);
    const qsizetype at = text.indexOf('@') + 1;
    if (!at || text.size() > kLongest)
        return false;
    const QString domain = text.mid(at);
    const QString ascii = domain.startsWith('[') ? domain : QString::fromLatin1(QUrl::toAce(domain));
    return !ascii.isEmpty() && pattern.match(text.left(at) + ascii).hasMatch();
}

} // namespace vardel
