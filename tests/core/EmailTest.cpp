/*
 * Checks the address test against unusual but valid forms, such as quoted names and numeric hosts,
 * and against near misses.
 */
#include "core/Email.h"

#include <QString>
#include <gtest/gtest.h>

using namespace vardel;

TEST(Email, TellsAddressesFromSlips)
{
    for (const char *good :
         {"a.stone@shop.example", "\"a b\"@shop.example", "J+1@shop.co.uk", "x@[10.0.0.1]",
          "mia@küche.example"})
        EXPECT_TRUE(isValidEmail(good)) << good;
    // A line break at the end counts as a slip too, and so does a last part of one letter.
    for (const char *bad :
         {"", " ", "shop.example", "a..b@shop.example", ".a@shop.example", "a@-shop.example", "a@shop.e",
          "a@shop", "a@shop.example\n", "a b@shop.example"})
        EXPECT_FALSE(isValidEmail(bad)) << bad;
}
