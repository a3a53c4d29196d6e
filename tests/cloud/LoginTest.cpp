/*
 * Checks the two ways of signing in: at the cloud, where the message must tell a wrong password
 * from a cloud that is not there, and locally, where a cached password with an expiry stands in
 * for the stopped server.
 */
#include "Client.h"

#include <QDateTime>

using namespace vardel;

namespace {

TEST(LoginTest, TellsWhyTheCloudDidNotSignIn)
{
    DevCloud server;
    ASSERT_TRUE(server.start());
    Client client(server);
    // Joins result and message so that one comparison covers both.
    const auto login = [&](const QString &password) {
        const auto answer = loginCloud(client.cloud, client.account.email, password);
        return std::pair(answer.result, answer.message);
    };
    // A refusal is an answer and gives Unauthorized. A 503 and a stopped server are both
    // Unavailable, but the message names the status only where one was received.
    EXPECT_EQ(login("wrong"), std::pair(RequestResult::Unauthorized, QString("Invalid login/password")));
    server.disturb({.request = "login", .status = 503});
    EXPECT_EQ(
        login(client.account.password),
        std::pair(RequestResult::Unavailable, QString("Cloud request status: ServiceUnavailable")));
    server.stop();
    EXPECT_EQ(
        login(client.account.password),
        std::pair(RequestResult::Unavailable, QString("Cloud request failed")));
    EXPECT_EQ(forgotPassword(client.cloud, client.account.email).message, "Cloud request failed");

    // Who tried in vain while there was no cloud needs the mail as soon as there is one.
    login("wrong");
    ASSERT_TRUE(server.start());
    EXPECT_TRUE(forgotPassword(client.cloud, client.account.email));
}

// The sign-in at the start puts the user into the local database, which the local login searches
// once the server is stopped.
TEST(LoginTest, WithoutTheCloudTheCachedPasswordDecides)
{
    DevCloud server;
    ASSERT_TRUE(server.start());
    Client client(server);
    client.signIn();
    server.stop();

    // The attributes of this row are no valid JSON. It has the type of a user, so the search meets
    // it and must still find the right one.
    ASSERT_TRUE(client.db.execute(
        "insert into entity (id, type_id, path, attributes) values ('x', @Type, 'x', '{cut off')",
        {{"@Type", int(EntityType::BootstrapUser)}})); // somebody else's row
    const QDateTime now = QDateTime::currentDateTime();
    const QString email = client.account.email, good = client.account.password;
    struct Case {
        QString email, typed, cached;
        QDateTime expiry;
        QString message;
    };
    // The email ignores case, the password does not, and an empty password fails even where the
    // cached one is empty too. The password is judged before the expiry: a wrong one is called
    // invalid although the cache has run out as well. The apostrophe must not upset the query.
    const Case cases[] = {
        {email, good, good, now.addDays(1), "OK"},
        {email.toUpper(), good, good, now.addDays(1), "OK"}, // with the cloud this signs in, too
        {email, good.toUpper(), good, now.addDays(1), "Invalid login/password"},
        {email, "", "", now.addDays(1), "Invalid login/password"},
        {email, "wrong", good, now.addSecs(-60), "Invalid login/password"},
        {email, good, good, now.addSecs(-60),
         "Local cached password has expired, please connect to the cloud"},
        {"o'neil@vardel.example", good, good, now.addDays(1), "Local user not found"},
    };
    for (const Case &test : cases) {
        const auto user
            = loginLocal(client.cloud, client.db, test.email, test.typed, test.cached, test.expiry);
        EXPECT_EQ(user.message, test.message);
        // The id is compared too: a success must yield the user who signed in, a failure none.
        EXPECT_EQ(
            user ? (*user)->user.id : QUuid(), test.message == "OK" ? client.store.user->user.id : QUuid());
    }
}

} // namespace
