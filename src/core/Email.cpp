#include "core/Email.h"

#include <QRegularExpression>
#include <QUrl>

namespace vardel {

bool isValidEmail(const QString &address)
{
    // A quoted or dotted name, then a numeric address in brackets or a host name.
    static const QRegularExpression pattern(
        R"re(\A(?:".+?(?<!\\)"|[0-9a-z](?:\.(?!\.)|[-!#$%&'*+/=?^`{}|~\w])*(?<=[0-9a-z]))@)re"
        R"re((?:\[(?:\d{1,3}\.){3}\d{1,3}\]|(?:[0-9a-z][-0-9a-z]{0,62}\.)+[a-z0-9][-a-z0-9]{0,22}[a-z0-9])\z)re",
        QRegularExpression::CaseInsensitiveOption | QRegularExpression::UseUnicodePropertiesOption);

    const qsizetype host = address.lastIndexOf('@') + 1;
    const QString name = address.left(host), domain = address.mid(host);
    const bool isAscii = std::all_of(domain.begin(), domain.end(), [](QChar c) { return c < QChar(0x80); });
    return pattern.match(name + (isAscii ? domain : QString::fromLatin1(QUrl::toAce(domain)))).hasMatch();
}

} // namespace vardel
