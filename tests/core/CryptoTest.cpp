/*
 * Checks that encrypted text opens again under its key, and that unusable tokens or keys give no
 * value instead of an exception.
 */
#include "core/Crypto.h"

#include <gtest/gtest.h>

using namespace vardel;

namespace {

TEST(CryptoTest, OnlyTheSameKeyOpensAText)
{
    const QString text = QStringLiteral("Kitchen, 3\u00bc in");
    const auto token = encryptText(text, "stone"), other = encryptText(text, "stone");
    ASSERT_TRUE(token && other);
    // The same text and key give a different token each time, so tokens cannot be compared to find
    // equal texts.
    EXPECT_NE(*token, *other);
    EXPECT_EQ(decryptText(*token, "stone"), text);
    // Six times five letters and two more make 32, the length to which the short key is repeated.
    EXPECT_EQ(decryptText(*token, QString("stone").repeated(6) + "st"), text); // keys are repeated
    EXPECT_NE(decryptText(*token, "marble"), text);
    // Made by another program under "0123456789abcdef0123456789abcdef"
    EXPECT_EQ(
        decryptText(QStringLiteral("AAECAwQFBgcICQoLDA0ODxfkaYw7qGL/goIJPR5Za/A="), "0123456789abcdef"),
        "Kitchen");

    for (const char *broken : {"", "stone", "AAAAAAAAAAAAAAAAAAAAAA==", "AAAAAAAAAAAAAAAAAAAAAAAA"})
        EXPECT_EQ(decryptText(broken, "stone"), std::nullopt) << broken;
    EXPECT_EQ(encryptText("", "stone"), std::nullopt);
    EXPECT_EQ(encryptText("a", ""), std::nullopt);
    EXPECT_EQ(encryptText("a", QStringLiteral("\u00fc")), std::nullopt);
}

} // namespace
