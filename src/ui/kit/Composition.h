#pragma once

namespace vardel {

// The word that an on-screen keyboard or input method still composes becomes text of its field, before
// anything reads that.
void finishWord();

} // namespace vardel
