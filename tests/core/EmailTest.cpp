#include "core/Email.h"

#include <gtest/gtest.h>

using namespace vardel;

TEST(Email, AddressesAreChecked)
{
    const std::pair<const char *, bool> cases[]
        = {{"anna.berg+shop@mail.example.com", true},
           {"\"anna berg\"@example.com", true},
           {"ANNA@[127.0.0.1]", true},
           {"anna@küchen.example", true},
           {"", false},
           {"anna", false},
           {"anna@", false},
           {"anna..berg@example.com", false},
           {".anna@example.com", false},
           {"anna.@example.com", false},
           {"anna@-example.com", false},
           {"anna@example.c", false},
           {"anna@ex ample.com", false},
           {"anna@example.com\n", false}};
    for (const auto &[address, isValid] : cases)
        EXPECT_EQ(isValidEmail(address), isValid) << address;
}
