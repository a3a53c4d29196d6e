#pragma once

namespace vardel {

// Writes into the log what the program uses of the computer: at each tenth call, or now.
void logProcessInfo(bool isForced);

} // namespace vardel
