/*
 * Spreads the matching tests over forked processes, at most one per usable core. The parent sorts
 * the tests into batches by source folder and gives each batch to a `Worker`, which gets one test
 * name at a time over a socket pair and answers with a `Result`. `Crew` alternates between
 * starting workers and listening to them until none is left: it splits what waits when the batches
 * run out, and queues again what a dead worker hadn't begun. A child's output goes to a memory
 * file, which is printed only on failures.
 */
#include "stage/AllCores.h"

#include <gtest/gtest.h>
#include <poll.h>
#include <sched.h>
#include <sys/mman.h>
#include <sys/prctl.h>
#include <sys/socket.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <csignal>
#include <ctime>
#include <deque>
#include <filesystem>
#include <iostream>
#include <list>
#include <regex>

namespace {

using Time = std::chrono::steady_clock;
constexpr std::chrono::minutes patience(10);  // with one test

// Some tests of one folder, in the order of their files.
struct Batch {
    std::string folder;
    std::deque<std::string> tests;
};

std::deque<Batch> batchesOf(const std::string& pattern) {
    const std::regex wanted(pattern);
    std::deque<Batch> batches;
    const testing::UnitTest& all = *testing::UnitTest::GetInstance();
    for (int s = 0; s < all.total_test_suite_count(); ++s)
        for (int t = 0; t < all.GetTestSuite(s)->total_test_count(); ++t) {
            const testing::TestInfo& test = *all.GetTestSuite(s)->GetTestInfo(t);
            const std::string name = std::string(test.test_suite_name()) + "." + test.name();
            // The pattern may match just a part of the name. Disabled tests are left out because
            // GoogleTest wouldn't run them, and `RUN_ALL_TESTS` would answer 0 as if they had
            // passed.
            if (!std::regex_search(name, wanted) || name.find("DISABLED_") != name.npos) continue;
            const std::string folder = std::filesystem::path(test.file()).parent_path();
            auto batch = std::ranges::find(batches, folder, &Batch::folder);
            if (batch == batches.end()) batch = batches.insert(batch, {folder, {}});
            batch->tests.push_back(name);
        }
    return batches;
}

struct Result {
    bool passed = false;
    double seconds = 0;  // of all the process's threads
};

// Those that this process may use.
size_t cores() {
    cpu_set_t set;
    return sched_getaffinity(0, sizeof set, &set) == 0 ? size_t(CPU_COUNT(&set)) : 1;
}

double secondsWorked() {
    return double(std::clock()) / CLOCKS_PER_SEC;
}

// The worker's side: runs each test that it is told, until the line is shut.
int obey(int line) {
    std::array<char, 4096> name;
    // A SOCK_SEQPACKET socket keeps messages apart, so one read gives exactly one name, of up to
    // 4096 bytes. Zero means that the parent has shut its side.
    for (ssize_t length; (length = read(line, name.data(), name.size())) > 0;) {
        GTEST_FLAG_SET(filter, std::string(name.data(), size_t(length)));
        const double before = secondsWorked();
        const Result result{RUN_ALL_TESTS() == 0, secondsWorked() - before};
        // Must come before the answer: the parent reads the output as soon as it has the result,
        // and would put late lines down to the next test.
        std::cout.flush();
        std::fflush(stdout);
        if (write(line, &result, sizeof result) != sizeof result) break;
    }
    return 0;
}

// A process that runs a batch, test by test. What it prints is kept back until it is known to matter.
class Worker {
public:
    explicit Worker(Batch batch) : batch(std::move(batch)), output_(memfd_create("output", MFD_CLOEXEC)) {
        std::array<int, 2> ends;
        if (output_ < 0 || socketpair(AF_UNIX, SOCK_SEQPACKET | SOCK_CLOEXEC, 0, ends.data()) != 0 ||
            (process_ = fork()) < 0)
            throw std::system_error(errno, std::generic_category(), "can't start a process for tests");
        if (process_ == 0) {
            // Takes the child down with its parent, so that an aborted run leaves no tests going.
            prctl(PR_SET_PDEATHSIG, SIGKILL);
            dup2(output_, STDOUT_FILENO);
            dup2(output_, STDERR_FILENO);
            // Leaves by `exit` instead of returning into the parent's code, so that exit handlers
            // such as the leak check run.
            std::exit(obey(ends[1]));
        }
        // With this copy open, the parent would never read an end of file when the child dies.
        close(ends[1]);
        line = ends[0];
        next();
    }
    Worker(const Worker&) = delete;
    ~Worker() {
        close(line);
        close(output_);
    }

    // Goes on with its next test; without one it ends, and then looks for leaks.
    void next() {
        since_ = Time::now();
        running = batch.tests.empty() ? "" : batch.tests.front();
        if (running.empty()) {
            // Closing `line` wouldn't do: the child, and workers forked later, hold copies of this
            // end. A shutdown works on the connection itself, so `obey` reads the end.
            shutdown(line, SHUT_WR);
        } else {
            batch.tests.pop_front();
            (void)!write(line, running.data(), running.size());  // a dead worker's end shows when it is read from
        }
    }

    void endIfHanging() {
        if (Time::now() - since_ < patience) return;
        kill(process_, hung ? SIGKILL : SIGABRT);  // the first prints where it hangs
        hung = true;
        // Grants the aborted process a full `patience` to print before SIGKILL follows.
        since_ = Time::now();
    }

    bool endedWell() {
        int status = 0;
        waitpid(process_, &status, 0);
        return status == 0;
    }

    std::string newOutput() {
        const off_t end = lseek(output_, 0, SEEK_END);  // which is where it writes anyway
        // Continues where the last call stopped: with `told_` at 100 and the end at 250, it reads
        // 150 bytes from offset 100. `pread` doesn't move the offset that the child shares.
        std::string text(size_t(end - std::exchange(told_, end)), '\0');
        text.resize(size_t(std::max<ssize_t>(0, pread(output_, text.data(), text.size(), end - off_t(text.size())))));
        return text;
    }

    Batch batch;
    int line = -1;
    // Sent but not yet answered; empty once the worker has been told to end.
    std::string running;
    bool hung = false;

private:
    int output_;
    pid_t process_ = 0;
    off_t told_ = 0;
    Time::time_point since_;
};

class Crew {
public:
    explicit Crew(std::deque<Batch> batches) : batches_(std::move(batches)) {
        for (const Batch& batch : batches_) total_ += batch.tests.size();
    }

    int run() {
        if (total_ == 0) return noneMatch;
        while (takeOn()) listen();
        tellCosts();
        std::cout << done_ << " tests, " << failed_.size() << " failed" << (failed_.empty() ? "" : ":") << '\n';
        for (const std::string& name : failed_) std::cout << "    " << name << '\n';
        return failed_.empty() ? 0 : 1;
    }

private:
    // Gives all cores work, as long as there is any; answers whether any is under way.
    bool takeOn() {
        while (workers_.size() < cores()) {
            if (batches_.empty() && !shareWork()) break;
            // Text still in the buffer would be copied by the fork and written again by the child.
            std::cout.flush();
            workers_.emplace_back(std::move(batches_.front()));
            batches_.pop_front();
        }
        return !workers_.empty();
    }

    bool shareWork() {
        const auto waiting = [](const Worker& worker) { return worker.batch.tests.size(); };
        const auto busiest = std::ranges::max_element(workers_, {}, waiting);
        if (busiest == workers_.end() || waiting(*busiest) == 0) return false;
        std::deque<std::string>& tests = busiest->batch.tests;
        // The worker keeps the smaller half: of 5 waiting tests it keeps 2 and gives 3, and a
        // single one it gives away. The test under way isn't among them.
        const auto middle = tests.begin() + long(tests.size() / 2);
        batches_.push_back({busiest->batch.folder, {middle, tests.end()}});
        tests.erase(middle, tests.end());
        return true;
    }

    void listen() {
        std::vector<pollfd> lines;
        for (const Worker& worker : workers_) lines.push_back({worker.line, POLLIN, 0});
        // Wakes after a second at the latest, so that hanging workers are noticed even when no one
        // answers.
        poll(lines.data(), lines.size(), 1000);
        auto line = lines.begin();
        for (auto worker = workers_.begin(); worker != workers_.end();) {
            // Steps on before a possible erase, which invalidates only the erased iterator.
            // `lines` has the workers' order, so both advance together.
            const auto here = worker++;
            if (line++->revents == 0)
                here->endIfHanging();
            else if (!hear(*here))
                workers_.erase(here);
        }
    }

    // Answers whether the worker is still there.
    bool hear(Worker& worker) {
        Result result;
        if (read(worker.line, &result, sizeof result) == sizeof result) {
            costs_.push_back({result.seconds, worker.running});
            note(worker.running, result.passed, worker);
            worker.next();
            return true;
        }
        const bool endedWell = worker.endedWell();
        // A test that was under way had already left the batch, so it counts as failed and isn't
        // tried again; what remains goes to the front of the queue for a fresh process.
        if (!worker.running.empty())
            note(worker.running + (worker.hung ? " (hung)" : " (crashed)"), false, worker);
        else if (!endedWell)
            fail("the end of a process with tests of " + worker.batch.folder, worker);
        if (!worker.batch.tests.empty()) batches_.push_front(std::move(worker.batch));
        return false;
    }

    void note(const std::string& name, bool passed, Worker& worker) {
        ++done_;
        // Reading and dropping a passed test's output keeps it out of the next failure's report.
        if (!passed)
            fail(name, worker);
        else
            worker.newOutput();
        if (done_ % 100 == 0) std::cout << done_ << " of " << total_ << " tests" << std::endl;
    }

    void fail(const std::string& what, Worker& worker) {
        failed_.push_back(what);
        std::cout << worker.newOutput() << "FAILED: " << what << '\n' << std::endl;
    }

    void tellCosts() {
        double sum = 0;
        for (const auto& [seconds, name] : costs_) sum += seconds;
        std::ranges::sort(costs_, std::greater());
        if (costs_.size() > 5) costs_.resize(5);
        std::cout << "They took " << int(sum) << " seconds of processor time, the most of it:\n";
        for (const auto& [seconds, name] : costs_) std::cout << "    " << int(seconds) << "  " << name << '\n';
    }

    std::deque<Batch> batches_;
    std::list<Worker> workers_;
    std::vector<std::string> failed_;
    std::vector<std::pair<double, std::string>> costs_;
    size_t total_ = 0, done_ = 0;
};

}  // namespace

int runOnAllCores(const std::string& pattern) {
    return Crew(batchesOf(pattern)).run();
}
