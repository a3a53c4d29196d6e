#pragma once

#include <QStringMatcher>

namespace vardel {

// What a user typed to find something by its name: upper and lower case are alike in all alphabets, as are a
// letter with its accent and the two written one after the other, as some systems name their files.
class TextSearch
{
public:
    explicit TextSearch(const QString &text)
        : _matcher(text.normalized(QString::NormalizationForm_C), Qt::CaseInsensitive)
    {
    }
    bool finds(const QString &name) const
    {
        return _matcher.indexIn(name.normalized(QString::NormalizationForm_C)) >= 0;
    }

private:
    QStringMatcher _matcher;
};

} // namespace vardel
