/*
 * Carries the outcome of an operation through the layers without exceptions for ordinary failures.
 * Callers test it as a bool, which is true for Ok alone, and read the value only then.
 * Constructors are implicit, so a function can return a value, a result with a message, or another
 * operation's failure directly.
 */
#pragma once

#include <QString>
#include <stdexcept>
#include <type_traits>
#include <utility>

namespace vardel {

enum class RequestResult : int { Ok, Unauthorized, Invalid, Unavailable, Canceled };

struct ResponseState {
    ResponseState(RequestResult result, QString message)
        : result(result)
        , message(std::move(message))
    {
    }
    explicit operator bool() const { return result == RequestResult::Ok; }

    RequestResult result;
    QString message;
};

// What an operation answers: its result, a message and, when the result is Ok, a value.
template <class T = void> class Response : public ResponseState
{
public:
    Response(T value)
        : ResponseState(RequestResult::Ok, QStringLiteral("OK"))
        , value(std::move(value))
    {
    }
    // Meant for failures: the value stays default-constructed, even if Ok is passed.
    Response(RequestResult result, QString message = QStringLiteral("OK"))
        : ResponseState(result, std::move(message))
    {
    }
    // Hands the failure of another operation on.
    template <class Other, std::enable_if_t<!std::is_same_v<T, Other>, int> = 0>
    Response(const Response<Other> &failure)
        : ResponseState(failure)
    {
        // A success cannot be converted to another type, since its value would be lost; this stops
        // such a mistake at once.
        if (failure)
            throw std::logic_error("an answer without its value");
    }
    const T &operator*() const { return value; }
    T &operator*() { return value; }
    const T *operator->() const { return &value; }
    T *operator->() { return &value; }

    T value{};
};

template <> class Response<void> : public ResponseState
{
public:
    // The defaults make "return {};" mean success.
    Response(RequestResult result = RequestResult::Ok, QString message = QStringLiteral("OK"))
        : ResponseState(result, std::move(message))
    {
    }
    // Takes successes too, as there is no value to miss: result and message are kept, the other's
    // value is dropped.
    template <class Other>
    Response(const Response<Other> &other)
        : ResponseState(other)
    {
    }
};

} // namespace vardel
