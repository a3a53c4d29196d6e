#include "app/UnhandledExceptions.h"

#include "storage/Database.h"
#include "storage/Events.h"
#include "storage/Store.h"

#include <QTemporaryDir>
#include <gtest/gtest.h>
#include <sys/wait.h>
#include <thread>
#include <unistd.h>

namespace vardel {

TEST(UnhandledExceptionsTest, WaitForTheCloudUntilTheNextStart)
{
    QTemporaryDir folder;
    const pid_t program = fork();
    if (program == 0) {
        Database db(folder.path());
        const Store store(db);
        const UnhandledExceptions unhandled(store);
        if (db.open())
            std::thread([] { throw std::runtime_error("no such edge"); }).join();
        _exit(0);
    }
    int status = 0;
    ASSERT_EQ(::waitpid(program, &status, 0), program);
    EXPECT_TRUE(WIFSIGNALED(status));

    Database db(folder.path());
    ASSERT_TRUE(db.open());
    const auto waiting = events::query(Store(db));
    ASSERT_EQ(waiting->size(), 1u);
    EXPECT_EQ(waiting->front().typeId, EventType::ClientExceptionUnhandled);
    EXPECT_TRUE(waiting->front().detail.contains("\"ex\": \"no such edge\""));
}

} // namespace vardel
