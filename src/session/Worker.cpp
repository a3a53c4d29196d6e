#include "session/Worker.h"

#include "core/Logger.h"

namespace vardel {

QThreadPool &workers()
{
    struct Pool : QThreadPool {
        // On small machines, too: a cloud that does not answer keeps some of them for minutes.
        Pool() { setMaxThreadCount(std::max(8, maxThreadCount())); }
    };
    static Pool pool;
    return pool;
}

void logTaskFailure(const char *name, const std::exception &error)
{
    logException("InternalError", name, error);
}

} // namespace vardel
