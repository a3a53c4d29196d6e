#pragma once

#include <utility>

// Qt gives up after five seconds, which a busy computer may need for what takes a moment: all tests wait
// longer.
#define qWaitFor qWaitForAtMost
#include <QtCore/qtestsupport_core.h>
#undef qWaitFor

namespace vardel {
constexpr int kPatience = 20'000; // milliseconds
}

namespace QTest {
template <class F> [[nodiscard]] bool qWaitFor(F isReached, int ms = vardel::kPatience)
{
    return qWaitForAtMost(std::move(isReached), ms);
}
} // namespace QTest
