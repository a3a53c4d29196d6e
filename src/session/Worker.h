#pragma once

#include <QCoroFuture>
#include <QCoroTask>
#include <QThreadPool>
#include <QtConcurrentRun>
#include <exception>
#include <optional>
#include <type_traits>

namespace vardel {

// Long work has threads of its own, so that it never waits behind Qt's.
QThreadPool &workers();

// Taking large things apart takes longer than a frame: a worker lets go of them last.
template <class T> void discard(T old)
{
    workers().start([old = std::move(old)] { });
}

void logTaskFailure(const char *name, const std::exception &error);

// Runs a function on a worker and resumes on the thread that awaited; an exception arrives with type and
// text. GCC 12 destroys a capturing lambda inside a co_await expression twice: pass values as arguments.
template <class F, class... A> QCoro::Task<std::invoke_result_t<F, A...>> onWorker(F f, A... args)
{
    static_assert(std::is_trivially_destructible_v<F>, "pass values as arguments, not as captures");
    using T = std::invoke_result_t<F, A...>;
    std::exception_ptr error;
    std::optional<std::conditional_t<std::is_void_v<T>, int, T>> result;
    auto job = [&] {
        try {
            if constexpr (std::is_void_v<T>)
                std::invoke(f, std::move(args)...);
            else
                result.emplace(std::invoke(f, std::move(args)...));
        } catch (...) {
            error = std::current_exception();
        }
    };
    auto future = QtConcurrent::run(&workers(), job);
    co_await future;
    if (error)
        std::rethrow_exception(error);
    if constexpr (!std::is_void_v<T>)
        co_return std::move(*result);
}

// Starts a coroutine that nobody awaits. It keeps the closure alive and logs an exception, which would
// vanish.
template <class F> void start(const char *name, F coroutine)
{
    [](const char *name, F coroutine) -> QCoro::Task<> {
        try {
            co_await coroutine();
        } catch (const std::exception &error) {
            logTaskFailure(name, error);
        }
    }(name, std::move(coroutine));
}

} // namespace vardel
