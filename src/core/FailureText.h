#pragma once

#include <QString>
#include <exception>

namespace vardel {

// What a user is told of an exception: its own words when they were written for people, as those of a
// std::runtime_error are. Log the exception, too.
QString failureText(const std::exception &error);

} // namespace vardel
