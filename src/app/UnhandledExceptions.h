#pragma once

namespace vardel {

struct Store;

// An exception that nobody catches ends the program. While this lives, the log and the cloud hear of it.
class UnhandledExceptions
{
public:
    explicit UnhandledExceptions(const Store &store);
    ~UnhandledExceptions();
    UnhandledExceptions(const UnhandledExceptions &) = delete;
};

} // namespace vardel
