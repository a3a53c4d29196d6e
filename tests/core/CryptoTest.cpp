#include "core/Crypto.h"

#include <gtest/gtest.h>

using namespace vardel;

TEST(Crypto, TokensOpenUnderTheirKeyOnly)
{
    const QString text = "Küche, Nische links", token = encrypt(text, "stone");
    EXPECT_NE(token, encrypt(text, "stone"));
    EXPECT_EQ(decrypt(token, "stone"), text);
    EXPECT_EQ(decrypt(token, "stonestonestonestonestonestonestone and more"), text); // 32 characters count
    EXPECT_EQ(
        decrypt("AAECAwQFBgcICQoLDA0OD4da25K62jN3SuxYFUwpqoY=", "stone"), "granite"); // as files hold it

    const std::pair<QString, QString> refused[]
        = {{"", "stone"}, {"not a token", "stone"}, {token.left(24), "stone"}, {token, ""}, {token, "Küche"}};
    for (const auto &[wrong, key] : refused)
        EXPECT_THROW(decrypt(wrong, key), std::exception) << qPrintable(wrong);
    EXPECT_THROW(encrypt("", "stone"), std::exception);
    try { // a wrong key may, rarely, look like a right one
        EXPECT_NE(decrypt(token, "slate"), text);
    } catch (const std::exception &) {
    }
}
