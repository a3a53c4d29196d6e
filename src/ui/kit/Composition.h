#pragma once

#include <QObject>

namespace vardel {

QString composedWord(const QObject *field); // that it shows, but that is not part of its text yet

// The word that an on-screen keyboard or input method still composes becomes text of its field, before
// anything reads that.
void finishWord();

} // namespace vardel
