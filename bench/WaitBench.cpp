/*
 * Measures how long a small query waits while the same client synchronises in another thread. The
 * sender goes first, as the receiver can only get what has arrived at the server. The longest wait
 * of both counts for a run, and the median of the runs is reported.
 */
#include "UiThread.h"
#include "cloud/Client.h"

#include <QElapsedTimer>

#include <thread>

using namespace vardel;

namespace {

// The longest that somebody waits for the database while a synchronisation sends 3,000 changed rows and
// another one gets them.
void waitDuringSynchronization(benchmark::State &state)
{
    std::vector<double> waits;
    double fixed = 0;
    for (auto _ : state) {
        DevCloud server;
        server.start();
        Client sender(server), receiver(server, {.email = "l.ortiz@vardel.example"});
        for (Client *client : {&sender, &receiver})
            client->signIn();
        {
            // 300 jobs and 9 pages for each make 300 + 2,700 = 3,000 rows.
            Database::Transaction work(sender.db);
            for (int i = 0; i < 300; ++i) {
                const JobEntity job = sender.createJob("Job");
                for (int page = 0; page < 9; ++page)
                    sender.createPage(job, QString(3000, 'x'));
            }
            if (!work.commit())
                return state.SkipWithError("no jobs");
        }
        fixed += fixedWork();
        double longest = 0;
        QElapsedTimer whole;
        whole.start();
        for (Client *client : {&sender, &receiver}) {
            std::atomic<bool> isOver = false;
            std::thread run([&] {
                if (!client->synchronizeWork())
                    state.SkipWithError("not synchronised");
                isOver = true;
            });
            while (!isOver) {
                QElapsedTimer wait;
                wait.start();
                // The query does next to nothing itself, so its time is nearly all waiting.
                benchmark::DoNotOptimize(client->db.value("select 1"));
                longest = std::max(longest, double(wait.nsecsElapsed()) / 1e9);
                std::this_thread::sleep_for(std::chrono::milliseconds(1));
            }
            // The thread uses isOver and client by reference, so it must end before they do.
            run.join();
        }
        state.SetIterationTime(double(whole.nsecsElapsed()) / 1e9);
        waits.push_back(longest);
    }
    std::ranges::sort(waits);
    const double median = waits[waits.size() / 2];
    state.counters["longestMs"] = median * 1000;
    // The median divided by the average fixed work: 0.02 s * 5 / 0.025 s = 4.
    state.counters["longestRatio"] = median * double(waits.size()) / fixed;
}
BENCHMARK(waitDuringSynchronization)->Iterations(5)->UseManualTime()->Unit(benchmark::kMillisecond);

} // namespace
