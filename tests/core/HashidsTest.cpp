/*
 * Checks that Hashids turns lists of numbers and hexadecimal digits into texts and back, and that
 * encrypt and decrypt match encode and decode. What cannot be encoded or decoded gives an empty
 * result, while a poor alphabet throws.
 */
#include "core/Hashids.h"

#include <gtest/gtest.h>

using namespace vardel;

TEST(Hashids, NumbersBecomeShortTextsAndComeBack)
{
    // The expected texts are fixed, so a change to the encoding shows even if it still reads its
    // own output.
    struct {
        QList<qint64> numbers;
        int length;
        QString id;
    } const cases[] = {{{12345}, 0, "NkK9"}, {{1, 2, 3}, 0, "laHquq"}, {{1}, 8, "gB0NV05e"}};
    for (const auto &[numbers, length, id] : cases) {
        const Hashids ids("this is my salt", length);
        EXPECT_EQ(ids.encode(numbers), id);
        EXPECT_EQ(ids.decode(id), numbers);
        EXPECT_EQ(ids.encrypt(numbers), id);
        EXPECT_EQ(ids.decrypt(id), numbers);
        // Another salt gives no numbers rather than wrong ones.
        EXPECT_TRUE(Hashids("another salt", length).decode(id).isEmpty());
    }

    const Hashids ids({}, 30);
    for (const QList<qint64> &numbers : {QList<qint64>{0}, {7, 0, 7}, {std::numeric_limits<qint64>::max()}})
        EXPECT_EQ(ids.decode(ids.encode(numbers)), numbers);
    for (const char *text : {"", "!", "ab!cd", "cccc"})
        EXPECT_TRUE(ids.decode(text).isEmpty());
    EXPECT_EQ(ids.encode({-1}), "");
}

TEST(Hashids, HexadecimalTextsKeepTheirZeros)
{
    const Hashids ids("salt");
    const QString digits = "00FFEE0123456789ABCDEF000";
    // Zeros at the front survive, and lower case comes back as upper case.
    EXPECT_EQ(ids.decodeHex(ids.encodeHex(digits.toLower())), digits);
    EXPECT_EQ(ids.decryptHex(ids.encryptHex(digits)), digits);
    EXPECT_EQ(ids.encodeHex("12G"), "");
}

TEST(Hashids, AnAlphabetNeedsSixteenCharacters)
{
    // The repeated a counts once: a to o are 15 characters, and p makes 16.
    EXPECT_THROW(Hashids({}, 0, "aabcdefghijklmno"), std::invalid_argument);
    EXPECT_NO_THROW(Hashids({}, 0, "aabcdefghijklmnop"));
}
