#include "app/UnhandledExceptions.h"

#include "core/Logger.h"
#include "storage/Events.h"

namespace vardel {

static const Store *theStore = nullptr;

static void logAndAbort()
{
    std::set_terminate(std::abort); // for what goes wrong here
    try {
        if (const std::exception_ptr unhandled = std::current_exception())
            std::rethrow_exception(unhandled);
    } catch (const std::exception &error) {
        logException("InternalError", "UNHANDLED", error);
        events::logException(*theStore, error);
    }
    std::abort();
}

UnhandledExceptions::UnhandledExceptions(const Store &store)
{
    theStore = &store;
    std::set_terminate(logAndAbort);
}

UnhandledExceptions::~UnhandledExceptions()
{
    std::set_terminate(std::abort);
}

} // namespace vardel
