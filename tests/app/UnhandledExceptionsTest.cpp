#include "app/UnhandledExceptions.h"

#include "storage/Database.h"
#include "storage/Events.h"
#include "storage/Store.h"

#include <QDir>
#include <QTemporaryDir>
#include <csignal>
#include <gtest/gtest.h>
#include <sys/wait.h>
#include <thread>
#include <unistd.h>

namespace vardel {

// Runs a program that ends badly, and answers the one event of the next start.
static Event eventAfter(void (*crash)())
{
    QTemporaryDir folder;
    QDir(folder.path()).mkpath("Internal");
    const pid_t program = fork();
    if (program == 0) {
        Database db(folder.path());
        const Store store(db);
        const UnhandledExceptions unhandled(store);
        if (db.open())
            crash();
        _exit(0);
    }
    int status = 0;
    EXPECT_EQ(::waitpid(program, &status, 0), program);
    EXPECT_TRUE(WIFSIGNALED(status));

    Database db(folder.path());
    EXPECT_TRUE(db.open());
    for (int start = 0; start < 2; ++start)
        UnhandledExceptions::reportCrash(Store(db));
    const auto waiting = events::query(Store(db));
    return waiting->size() == 1 ? waiting->front() : Event();
}

TEST(UnhandledExceptionsTest, WaitForTheCloudUntilTheNextStart)
{
    const Event thrown
        = eventAfter([] { std::thread([] { throw std::runtime_error("no such edge"); }).join(); });
    EXPECT_EQ(thrown.typeId, EventType::ClientExceptionUnhandled);
    EXPECT_TRUE(thrown.detail.contains("\"ex\": \"no such edge\""));

    const Event signalled = eventAfter([] { ::kill(::getpid(), SIGSEGV); });
    EXPECT_EQ(signalled.typeId, EventType::ClientExceptionUnhandled);
    EXPECT_TRUE(signalled.detail.contains("\"ex\": \"SIGSEGV\""));
    EXPECT_TRUE(signalled.detail.contains("test_app")); // the call stack
}

} // namespace vardel
