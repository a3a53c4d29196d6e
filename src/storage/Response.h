#pragma once

#include <QString>
#include <utility>

namespace vardel {

enum class RequestResult : int { Ok, Unauthorized, Invalid, Unavailable, Canceled };

// What an operation answers: its result, a message and, when the result is Ok, a value.
template <class T = void> class Response;

template <> class Response<void>
{
public:
    Response() = default;
    Response(RequestResult result, QString message = QStringLiteral("OK"))
        : result(result)
        , message(std::move(message))
    {
    }
    explicit operator bool() const { return result == RequestResult::Ok; }

    RequestResult result = RequestResult::Ok;
    QString message = QStringLiteral("OK");
};

template <class T> class Response : public Response<>
{
public:
    Response(T value)
        : value(std::move(value))
    {
    }
    Response(RequestResult result, QString message = QStringLiteral("OK"))
        : Response<>(result, std::move(message))
    {
    }
    Response(const Response<> &failure) // hands the failure of another operation on
        : Response<>(failure)
    {
    }
    const T &operator*() const { return value; }
    T &operator*() { return value; }
    const T *operator->() const { return &value; }
    T *operator->() { return &value; }

    T value{};
};

} // namespace vardel
