/*
 * Checks how the cloud client signs in, tells answers from lost connections and treats broken,
 * packed or redirected replies. Most tests talk to a development server that can be told to
 * refuse, delay or cut a request and that records the calls it gets. Where the raw reply matters,
 * a test sets up a small server of its own on the local host. Taking the recorded calls also
 * empties the record, so tests do this before the step they want to count.
 */
#include "cloud/Cloud.h"

#include "core/Gzip.h"
#include "core/Logger.h"
#include "devcloud/DevCloud.h"
#include "devcloud/HttpServer.h"

#include <QBuffer>
#include <QDir>
#include <QSignalSpy>
#include <QTcpServer>
#include <QTcpSocket>
#include <QTemporaryDir>
#include <gtest/gtest.h>

#include <nlohmann/json.hpp>

using namespace vardel;

namespace {

const QString Fingerprint = "api/client2/sync/fingerprint", Batch = "api/client2/sync/batch";

class CloudTest : public testing::Test
{
protected:
    CloudResponse signIn() { return cloud.authorize(account.email, account.password); }
    // Takes the whole record of calls, so a second count starts from zero and the other calls are
    // gone as well.
    int countLogins()
    {
        const auto calls = server.takeCalls();
        return int(std::count_if(
            calls.begin(), calls.end(), [](auto &call) { return call.path.endsWith("login"); }));
    }

    DevAccount account;
    DevCloud server{account};
    // Must stay between the server and the client: members are initialised in order, so the server
    // is running when its address is read.
    const bool isUp = server.start();
    Cloud cloud{server.baseUri()};
};

} // namespace

// The same request is tried before the login, with the token and after signing out, so a 401 can
// come only from the missing token.
TEST_F(CloudTest, OnlyTheRightPasswordOpensTheCloud)
{
    EXPECT_EQ(cloud.authorize(account.email, "wrong").status, 401);
    EXPECT_EQ(cloud.get(Batch, "[]").status, 401);

    const CloudResponse login = signIn();
    ASSERT_TRUE(login.isOk());
    EXPECT_TRUE(login.json->contains("id"));
    EXPECT_EQ(*cloud.get(Batch, "[]").json, Json::array());

    cloud.signOut();
    EXPECT_EQ(cloud.get(Batch, "[]").status, 401);
}

// A status such as 503 or 401 is still an answer: the cloud counts as available and connected. A
// cut connection gives status 0 and counts as lost. JSON is there for status 200 alone.
TEST_F(CloudTest, TellsAnswersFromLostConnections)
{
    struct Case {
        DevCloud::Disturbance disturbance;
        bool isAvailable;
        int status;
    };
    const Case cases[] = {
        {{.request = Fingerprint}, true, 200},
        {{.request = Fingerprint, .status = 503}, true, 503},
        {{.request = Fingerprint, .status = 401}, true, 401},
        {{.request = Fingerprint, .cut = true}, false, 0},
    };
    for (const Case &test : cases) {
        server.calm();
        server.disturb(test.disturbance);
        const CloudResponse response = cloud.get(Fingerprint);
        EXPECT_EQ(response.isAvailable, test.isAvailable);
        EXPECT_EQ(response.status, test.status);
        EXPECT_EQ(response.json != nullptr, test.status == 200);
        EXPECT_EQ(cloud.isConnected(), test.isAvailable);
    }

    // The last case above left the client disconnected, so the first check reports true. The
    // failed get reports false, the failed check after it changes nothing and stays silent, and
    // the restart reports true: three signals for four calls.
    server.calm();
    QSignalSpy changes(&cloud, &Cloud::connectionChanged);
    EXPECT_TRUE(cloud.checkConnection());
    server.stop();
    EXPECT_FALSE(cloud.get(Fingerprint).isAvailable);
    EXPECT_FALSE(cloud.checkConnection());
    server.start();
    EXPECT_TRUE(cloud.checkConnection());
    EXPECT_EQ(changes, (QList<QVariantList>{{true}, {false}, {true}}));
}

// The server holds its answer for a minute and requests the stop meanwhile, so the test is quick
// only if the call really ends at the stop. The call has no answer, yet the connection still
// counts as up.
TEST_F(CloudTest, AStoppedCallEndsAtOnceAndSaysNothingAboutTheCloud)
{
    ASSERT_TRUE(cloud.checkConnection());
    std::stop_source stop;
    server.disturb({.request = Fingerprint, .delayMs = 60'000, .meanwhile = [&] { stop.request_stop(); }});
    EXPECT_FALSE(cloud.get(Fingerprint, {}, stop.get_token()).isAvailable);
    EXPECT_TRUE(cloud.isConnected());

    // With a token that is already stopped the request must not even be sent.
    server.takeCalls();
    cloud.get(Fingerprint, {}, stop.get_token());
    EXPECT_TRUE(server.takeCalls().empty()) << "somebody else may have signed in since";
}

TEST_F(CloudTest, TellsItsTimeAlsoInTheHourThatTheClocksHereSkip)
{
    using std::chrono::milliseconds;
    // On this day New York went from 2:00 straight to 3:00, so 2:30 does not exist there. A server
    // time in UTC that was read as local time would come out wrong.
    const QDateTime time({2024, 3, 10}, {2, 30}, Qt::UTC);
    const milliseconds ahead(QDateTime::currentDateTimeUtc().msecsTo(time));
    server.setClock(ahead);
    const QByteArray zone = qgetenv("TZ");
    qputenv("TZ", "America/New_York");
    EXPECT_TRUE(cloud.checkConnection());
    // A null value means that the variable was not set before; it is then removed and not left
    // behind empty.
    zone.isNull() ? qunsetenv("TZ") : qputenv("TZ", zone);
    EXPECT_NEAR(double(cloud.clockOffset().count()), double(ahead.count()), 60'000);
}

// Redirects are followed within the same host and port only. "/old" leads to "/new" on the same
// server and succeeds; "/elsewhere" changes the host name and "/port" changes the port, and both
// end without an answer and without a single request to the other server.
TEST_F(CloudTest, NobodyElseGetsTheToken)
{
    int heard = 0;
    HttpServer guestNetwork([&](const HttpRequest &) {
        ++heard;
        return HttpAnswer{.body = "[]"};
    });
    ASSERT_TRUE(guestNetwork.listen(QHostAddress::LocalHost));
    HttpServer moved([&](const HttpRequest &request) {
        const QByteArray port = QByteArray::number(guestNetwork.serverPort());
        const QByteArray welcome
            = (request.path == "/port" ? "http://127.0.0.1:" : "http://localhost:") + port + '/';
        if (request.path == "/new")
            return HttpAnswer{.body = "[1]"};
        return HttpAnswer{.status = 307, .location = request.path == "/old" ? "/new" : welcome};
    });
    ASSERT_TRUE(moved.listen(QHostAddress::LocalHost));
    Cloud client(QString("http://127.0.0.1:%1/").arg(moved.serverPort()));
    EXPECT_TRUE(client.get("old").isOk());
    EXPECT_FALSE(client.get("elsewhere").isAvailable);
    EXPECT_FALSE(client.get("port").isAvailable);
    EXPECT_FALSE(client.isConnected());
    EXPECT_EQ(heard, 0);
}

// The limit lies between 4096 and 4097 bytes. The four characters of brackets and quotes are taken
// off the filling, so 4096 makes 4092 times x and a body of exactly 4096 bytes.
TEST_F(CloudTest, LongBodiesTravelPacked)
{
    signIn();
    for (const auto &[characters, packed] : {std::pair{4096, false}, {4097, true}}) {
        const QByteArray body = "[\"" + QByteArray(characters - 4, 'x') + "\"]";
        server.takeCalls();
        EXPECT_TRUE(cloud.get(Batch, body).isOk());
        const auto calls = server.takeCalls();
        ASSERT_EQ(calls.size(), 1u);
        EXPECT_EQ(calls[0].packed, packed);
        EXPECT_EQ(calls[0].body, body);
    }
}

// A packed answer counts only when it unpacks to its end. Two packed parts in a row make one text,
// and an empty body is a valid answer that reads as JSON null. Anything cut or not packed at all
// gives no content, but only the cut connection counts as lost.
TEST_F(CloudTest, HalfAPackedAnswerIsNone)
{
    const QByteArray text = '[' + QByteArray(100'000, ' ') + "1]", packed = gzip(text);
    const struct {
        const char *what;
        HttpAnswer answer;
        // Where a case names no JSON text of its own, it is expected to equal the content.
        QByteArray content, json = content;
    } cases[] = {
        {"whole", {.body = packed}, text, "[1]"},
        {"in two parts", {.body = gzip("[1,") + gzip("2]")}, "[1,2]"},
        {"nothing new", {}, "", "null"},
        {"cut", {.body = packed, .cut = true}, ""},
        {"cut before its length was told", {.body = packed.first(packed.size() / 2)}, ""},
        {"a page of somebody else", {.body = "<html>Welcome</html>"}, ""},
    };
    HttpAnswer answer;
    // The handler reads the shared answer at the time of the request, so the loop can change it
    // between calls.
    HttpServer packing([&](const HttpRequest &) { return answer; });
    ASSERT_TRUE(packing.listen(QHostAddress::LocalHost));
    Cloud client(QString("http://127.0.0.1:%1/").arg(packing.serverPort()));
    for (const auto &test : cases) {
        SCOPED_TRACE(test.what);
        answer = test.answer;
        answer.isPacked = true;
        const CloudResponse list = client.get("list");
        EXPECT_EQ(list.json ? QByteArray::fromStdString(list.json->dump()) : "", test.json);
        answer.type = "application/octet-stream";
        EXPECT_EQ(client.get("photo").bytes, test.content);
        EXPECT_EQ(client.isConnected(), !answer.cut);
    }
}

// Else a page of somebody else that unpacks to a thousand times its size takes all memory and fills the disk.
TEST_F(CloudTest, TheLogQuotesTheBeginningOfNonsenseOnly)
{
    Logger &logger = Logger::instance();
    QTemporaryDir folder;
    QDir(folder.path()).mkdir("Logging");
    logger.openFile(folder.path());
    HttpServer other([](const HttpRequest &) {
        // The string is not closed, so the megabyte unpacks well but is not JSON.
        return HttpAnswer{.body = gzip("[\"Welcome" + QByteArray(1 << 20, 'x')), .isPacked = true};
    });
    ASSERT_TRUE(other.listen(QHostAddress::LocalHost));
    EXPECT_FALSE(Cloud(QString("http://127.0.0.1:%1/").arg(other.serverPort())).get("list").json);
    QFile log(logger.filePath());
    ASSERT_TRUE(log.open(QFile::ReadOnly));
    EXPECT_TRUE(log.readAll().contains("[\"Welcome"));
    EXPECT_LT(log.size(), 10'000);
}

// Plays an HTTP/2 server by hand, frame by frame, to break off an answer at a chosen place. The
// headers promise 7 bytes. "broken off" sends all 7 but then resets the stream, and "ended too
// early" closes it after 4; neither may pass for a photo. When the caller asked for just 4 bytes,
// those 4 are enough.
TEST_F(CloudTest, HalfAnAnswerByHttp2IsNone)
{
    const auto frame = [](char type, char flags, const QByteArray &payload) { // of the first stream
        // The lengths are given because a zero byte would otherwise end the text. The payload's
        // length goes into a single byte, so payloads must stay short.
        return QByteArray("\0\0", 2) + char(payload.size()) + type + flags + QByteArray("\0\0\0\1", 4)
            + payload;
    };
    const QByteArray head = "HTTP/1.1 101 Switching Protocols\r\nConnection: Upgrade\r\nUpgrade: h2c\r\n\r\n"
        + QByteArray("\0\0\0\4\0\0\0\0\0", 9) // no settings
        + frame(1, 4, "\210\137\030application/octet-stream\134\0017"); // status 200, type, length 7
    const struct {
        const char *what;
        QByteArray frames, content;
        int enough = 0;
    } cases[] = {
        {"whole", frame(0, 1, "a photo"), "a photo"},
        {"broken off", frame(0, 0, "a photo") + frame(3, 0, QByteArray("\0\0\0\2", 4)), ""},
        {"ended too early", frame(0, 1, "a ph"), ""},
        {"no more was wanted", frame(0, 0, "a ph"), "a ph", 4},
    };
    qputenv("QT_NETWORK_H2C_ALLOWED", "1"); // without encryption
    for (const auto &[what, frames, content, enough] : cases) {
        SCOPED_TRACE(what);
        QTcpServer photos;
        ASSERT_TRUE(photos.listen(QHostAddress::LocalHost));
        QObject::connect(&photos, &QTcpServer::newConnection, [&, answer = head + frames] {
            QTcpSocket *caller = photos.nextPendingConnection();
            const auto reply = [caller, answer] { caller->write(answer); };
            // Answers once, at the first bytes of the request, without reading them.
            QObject::connect(caller, &QTcpSocket::readyRead, caller, reply, Qt::SingleShotConnection);
        });
        Cloud client(QString("http://127.0.0.1:%1/").arg(photos.serverPort()));
        EXPECT_EQ((enough ? client.getBeginning("photo", enough) : client.get("photo")).bytes, content);
        EXPECT_EQ(client.isConnected(), !content.isEmpty());
    }
    qunsetenv("QT_NETWORK_H2C_ALLOWED");
}

// A token of 7260 seconds is used as it is, so there is one login. One of 7140 has less than two
// hours left, so the next request signs in again first and there are two. The signal comes once
// per login.
TEST_F(CloudTest, SignsInAgainTwoHoursBeforeTheTokenEnds)
{
    for (const auto &[life, logins] : {std::pair{2 * 3600 + 60, 1}, {2 * 3600 - 60, 2}}) {
        server.setTokenLife(life);
        const QSignalSpy accepted(&cloud, &Cloud::signedIn);
        signIn();
        EXPECT_TRUE(cloud.get(Batch, "[]").isOk());
        EXPECT_EQ(countLogins(), logins);
        EXPECT_EQ(accepted, QList<QVariantList>(logins, {account.email, account.password}));
    }

    server.setTokenLife(24 * 3600);
    signIn();
    QBuffer photo;
    photo.setData("a photo");
    photo.open(QIODevice::ReadOnly);
    // A refused token leads to one new login and a repeat of the request, so the caller sees
    // success.
    server.disturb({.request = "batch", .status = 401, .times = 1}); // the cloud has ended the token early
    EXPECT_TRUE(cloud.get(Batch, "[]").isOk());
    server.disturb({.request = "/asset", .status = 401, .times = 1});
    EXPECT_TRUE(
        cloud.postStream("api/client2/entity/0b0e2a5c-5f0e-4d5e-8f5e-000000000001/asset/jpg", photo).isOk());
    // The refused attempt may have read the photo to its end; the repeat must send it from the
    // start again.
    EXPECT_EQ(server.takeCalls().back().body, "a photo");
}

TEST_F(CloudTest, SignsInWhenTheCloudIsBackAndAsksTheUserOnceWhenRefused)
{
    server.stop();
    cloud.setCredentials(account.email, account.password); // signed in without the cloud
    EXPECT_FALSE(cloud.get(Batch, "[]").isOk());
    server.start();
    EXPECT_TRUE(cloud.get(Batch, "[]").isOk());

    QSignalSpy asked(&cloud, &Cloud::signInNeeded);
    // A life of 60 seconds is below the two hours, so each request needs a new login and meets the
    // refusal.
    server.setTokenLife(60);
    EXPECT_TRUE(signIn().isOk());
    server.disturb({.request = "login", .status = 401}); // the password was changed elsewhere
    for (int i = 0; i < 3; ++i)
        EXPECT_EQ(cloud.get(Batch, "[]").status, 401);
    EXPECT_EQ(asked.size(), 1);
    asked.clear();
    server.calm();
    // A refused password is tried once, not once per request. In the second round authorize() has
    // already been refused with it, so the three requests add no login, but the user is still
    // asked. The signals are not cleared between the rounds, hence 1 and then 2.
    for (bool isKnown : {false, true}) { // that the cloud does not take the password
        const QString password = isKnown ? "changed yesterday" : "changed meanwhile";
        server.takeCalls();
        if (isKnown) {
            EXPECT_EQ(cloud.authorize(account.email, password).status, 401);
        }
        cloud.setCredentials(account.email, password);
        for (int i = 0; i < 3; ++i)
            EXPECT_EQ(cloud.get(Batch, "[]").status, 401);
        EXPECT_EQ(countLogins(), 1);
        EXPECT_EQ(asked.size(), isKnown ? 2 : 1);
    }
}
