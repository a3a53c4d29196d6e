#include "core/FailureText.h"

#include "core/TextOf.h"

#include <new>
#include <stdexcept>

namespace vardel {

QString failureText(const std::exception &error)
{
    if (dynamic_cast<const std::runtime_error *>(&error))
        return textOf(QString::fromUtf8(error.what())); // some throw the key of a text
    return textOf(dynamic_cast<const std::bad_alloc *>(&error) ? "Failure_Memory" : "Failure_Unexpected");
}

} // namespace vardel
