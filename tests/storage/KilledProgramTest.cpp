/*
 * A child process writes to the database until SIGKILL ends it at a random moment, ten times over
 * on the same files. It sends a record through a pipe after each round of writes that was answered
 * Ok. The parent collects these records, reopens the database and checks that all they name is
 * there and that no photo lacks an intact image.
 */
#include "StoredCompany.h"
#include "model/entities/AssetEntity.h"
#include "model/entities/DrawingEntity.h"
#include "model/entities/JobEntity.h"
#include "model/entities/PhotoEntity.h"
#include "storage/Assets.h"
#include "storage/Drawings.h"
#include "storage/Jobs.h"
#include "storage/Photos.h"

#include <random>
#include <signal.h>
#include <sys/wait.h>
#include <unistd.h>

using namespace vardel;

namespace {

// Sent as raw bytes. It is far smaller than PIPE_BUF, so a record arrives whole or not at all,
// even if the writer is killed.
struct Answer { // told by the program once all of it was answered Ok
    int number;
    QUuid photoId;
};

// Renames the page and takes a photo, over and over.
[[noreturn]] void work(StoredCompany &company, QUuid jobId, DrawingEntity page, int number, int pipe)
{
    // An SQLite connection must not be carried through a fork, so the parent closes its own before
    // and the child opens one here.
    company.restart();
    for (bool isGood = true; isGood; ++number) {
        const QByteArray text = QByteArray::number(number);
        page.name = QString::fromLatin1(text);
        PhotoEntity photo(page.name);
        isGood = drawings::update(company.store, page)
            && photos::create(company.store, jobId, photo, "large" + text, "small" + text);
        const Answer answer{number, photo.id};
        isGood = isGood && ::write(pipe, &answer, sizeof answer) == sizeof answer;
    }
    // Runs no destructors: a child that returned instead would go on with the test and delete the
    // shared temporary folder.
    _exit(1);
}

TEST(KilledProgramTest, LosesNothingThatWasAnsweredOk)
{
    StoredCompany company;
    const Store &store = company.store;
    JobEntity job;
    job.edgeStyleSetId = company.stylesId;
    ASSERT_TRUE(jobs::create(store, job));
    DrawingEntity page;
    ASSERT_TRUE(drawings::create(store, job, page));

    std::mt19937 random(11);
    std::vector<Answer> answers;
    for (int round = 0; round < 10; ++round) {
        company.db.close();
        int pipe[2];
        ASSERT_EQ(::pipe(pipe), 0);
        const int next = answers.empty() ? 0 : answers.back().number + 1;
        const pid_t program = fork();
        if (program == 0)
            work(company, job.id, page, next, pipe[1]);
        ::close(pipe[1]);
        Answer answer{};
        for (int reads = 1 + random() % 5; reads > 0; --reads) {
            ASSERT_EQ(::read(pipe[0], &answer, sizeof answer), ssize_t(sizeof answer));
            answers.push_back(answer);
        }
        ::usleep(random() % 5000);
        ::kill(program, SIGKILL);
        // Picks up what was told before the kill. The parent has closed its own write end, so the
        // read returns 0 once the child is gone.
        while (::read(pipe[0], &answer, sizeof answer) == sizeof answer)
            answers.push_back(answer);
        ::close(pipe[0]);
        ::waitpid(program, nullptr, 0);

        company.restart();
        // The name may be ahead: with 7 told last, the child may have renamed the page to 8 before
        // it died.
        EXPECT_GE(drawings::get(store, page.id)->name.toInt(), answers.back().number);
        const auto photos = photos::query(store, job.id);
        ASSERT_TRUE(photos);
        for (const Answer &told : answers)
            EXPECT_TRUE(photos::get(store, told.photoId)) << told.number;
        for (const PhotoEntity &photo : *photos) { // also of one that was not answered any more
            const auto images = assets::query(
                store, photo.id, {EntityType::AssetJpgOriginal, EntityType::AssetJpgThumbnail});
            ASSERT_TRUE(images);
            ASSERT_EQ(images->size(), 2u);
            for (const AssetEntity &image : *images)
                EXPECT_EQ(checksumOf(image.content), image.checksum);
        }
    }
}

} // namespace
