/*
 * Exports a small job of two pages as archives and single files and checks what arrived. The
 * archive tests list the names with unzip and hold them against the rights of the user or the
 * state of the layouts. The last two save one page directly, under a file size limit and into a
 * pipe, to see what becomes of the target.
 */
#include "exchange/Bundles.h"

#include "exchange/ExportedJob.h"
#include "exchange/OtherPrograms.h"
#include "exchange/PrintLabel.h"

#include <csignal>
#include <fcntl.h>
#include <sys/resource.h>
#include <sys/stat.h>
#include <unistd.h>

using namespace vardel;

namespace {

class Bundles : public Exporter
{
protected:
    Bundles()
    {
        job.job.name = "Smith";
        job.job.reference = "7";
        // The slash in the second name must not open a folder inside the archive; the file is
        // called Bar_Top.
        job.drawings = {page("Kitchen", rectangle(0, 0, 100, 50)), page("Bar/Top", rectangle(0, 0, 60, 50))};
    }
    ExportJob exportedFor(PermissionMap rights)
    {
        // The user is copied and only the access exchanged, so the store of the fixture keeps its
        // own rights.
        UserState user = *store.user;
        user.access = Access(noDatabase, {}, std::move(rights), {});
        return {
            job, Store(noDatabase, std::make_shared<const UserState>(std::move(user))),
            ExportOptions(settings)};
    }
    // As another program lists them, without folders
    static QStringList namesIn(const QByteArray &archive)
    {
        EXPECT_TRUE(output("unzip", {"-tq", "FILE"}, archive).contains("No errors"));
        QStringList names = output("unzip", {"-Z1", "FILE"}, archive).split('\n', Qt::SkipEmptyParts);
        names.removeIf([](const QString &name) { return name.endsWith('/'); });
        return names;
    }

    LoadedJob job;
};

} // namespace

TEST_F(Bundles, HoldWhatTheUserMayShare)
{
    const QStringList all = namesIn(jobZip(exported(job), 0).content);
    for (const char *name :
         {"DXFs/Kitchen(P1).dxf", "TROVIP/Bar_Top(P2).trovip", "JPEG/Kitchen(P1).jpg", "PDF/Bar_Top(P2).pdf"})
        EXPECT_TRUE(all.contains(name)) << name << " is missing in:\n" << all.join('\n').toStdString();
    EXPECT_EQ(all.filter(".trovic").size(), 1);
    EXPECT_EQ(all.filter("_manifest.pdf").size(), 1);

    EXPECT_EQ(
        namesIn(jobZip(exportedFor({}), 0).content),
        QStringList({"JPEG/Kitchen(P1).jpg", "JPEG/Bar_Top(P2).jpg"}));
    const QStringList dxf = namesIn(jobZip(exportedFor({{int(FeatureType::ShareDxf), "e"}}), 0).content);
    EXPECT_EQ(dxf.filter(".dxf").size(), 2);
    // The filter ".trovi" catches both .trovip and .trovic.
    EXPECT_TRUE(dxf.filter(".pdf").isEmpty() && dxf.filter(".trovi").isEmpty())
        << dxf.join('\n').toStdString();
}

TEST_F(Bundles, TheSawGetsNoDraftWhereAnotherLayoutIsToBeManufactured)
{
    const ExportJob drawn = exported(job);
    // Only the layout with one slab is marked for manufacture. Two slabs are the limit here,
    // because slab i takes its pieces from page i and the job has two pages.
    for (const int slabs : {2, 1, 0}) { // the newest first
        LayoutEntity &layout = job.layouts.emplace_back();
        layout.willManufacturer = slabs == 1;
        for (int i = 0; i < slabs; ++i) {
            layout.slabs.push_back(std::make_shared<SlabElement>());
            layout.slabs.back()->shapes = numberedPieces(drawn, drawn.pages[std::size_t(i)]);
        }
    }
    const auto sawFiles
        = [this] { return namesIn(jobZip(exported(job), 0).content).filter("_slab_layout.").size(); };
    EXPECT_EQ(sawFiles(), 2) << "with and without dimensions";
    // The lambda exports anew at each call, so this change takes effect in the next count.
    job.layouts[1].willManufacturer = false;
    EXPECT_EQ(sawFiles(), 4) << "all are drafts";
}

TEST_F(Bundles, AnOldFileStaysWhenTheDiskIsFull)
{
    const Export &dxf = *findExport("savePageDxf");
    const QString path = saved("old", "page.dxf");
    rlimit before;
    ASSERT_EQ(getrlimit(RLIMIT_FSIZE, &before), 0);
    // Writing past the limit raises SIGXFSZ, which ends the process by default; when it is
    // ignored, the write just fails. So this comes before the limit is set and is undone after it
    // is lifted. The hard limit stays as it was, since an ordinary process could not raise it
    // again.
    const auto handler = std::signal(SIGXFSZ, SIG_IGN);
    const rlimit full{100, before.rlim_max};
    setrlimit(RLIMIT_FSIZE, &full);
    const auto answer = saveExport(dxf, exported(job), job.drawings.front().id, path);
    setrlimit(RLIMIT_FSIZE, &before);
    std::signal(SIGXFSZ, handler);
    EXPECT_FALSE(answer);
    EXPECT_TRUE(answer.message.contains(path)) << answer.message.toStdString();
    QFile file(path);
    ASSERT_TRUE(file.open(QFile::ReadOnly));
    EXPECT_EQ(file.readAll(), "old");
    EXPECT_EQ(QDir(folder.path()).entryList({"page.dxf*"}), QStringList("page.dxf"))
        << "nothing is left behind";

    EXPECT_TRUE(saveExport(dxf, exported(job), job.drawings.front().id, path));
    EXPECT_GT(QFileInfo(path).size(), 1000);
}

TEST_F(Bundles, ADeviceOrPipeIsWrittenIntoAndNotReplaced)
{
    const Export &dxf = *findExport("savePageDxf");
    const QByteArray path = folder.filePath("pipe").toUtf8();
    ASSERT_EQ(mkfifo(path.constData(), 0600), 0);
    // Opening a pipe for writing normally waits for a reader, so the save has to fail here instead
    // of hanging.
    EXPECT_FALSE(saveExport(dxf, exported(job), job.drawings.front().id, path)) << "nobody reads it";
    // Without O_NONBLOCK this would wait for a writer. Nothing is read during the save, so the
    // whole file must fit into the pipe's buffer.
    const int reader = open(path.constData(), O_RDONLY | O_NONBLOCK);
    EXPECT_TRUE(saveExport(dxf, exported(job), job.drawings.front().id, path));
    char text[100];
    EXPECT_EQ(read(reader, text, sizeof text), ssize_t(sizeof text));
    close(reader);
    struct stat now;
    EXPECT_TRUE(stat(path.constData(), &now) == 0 && S_ISFIFO(now.st_mode));
}
