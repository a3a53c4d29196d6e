#pragma once

namespace vardel {

struct Store;

// An exception that nobody catches ends the program, and so do signals such as that of a bad memory access.
// While this lives, the log and the cloud hear of it.
class UnhandledExceptions
{
public:
    explicit UnhandledExceptions(const Store &store);
    ~UnhandledExceptions();
    UnhandledExceptions(const UnhandledExceptions &) = delete;

    // Signals leave only a file: once the database of the next start is open, this makes an event of it.
    static void reportCrash(const Store &store);
};

} // namespace vardel
