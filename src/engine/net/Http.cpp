/*
 * Drives all HTTP transfers through one curl multi handle, in slices small enough for a frame.
 * `send` appends a transfer, `exchangeBytes` lets curl work and notes which transfers have
 * finished, and `step` then tells the game and clears away what is over. An empty owner marks a
 * transfer as over: `stop` and the final report only empty it, and the list entry goes later in
 * `step`, so callbacks may send or abort while the list is being walked.
 */
#include "engine/net/Http.h"

#include <curl/curl.h>

#include <algorithm>
#include <cmath>
#include <fstream>
#include <numeric>

#include "engine/scene/Guard.h"

namespace {

// Holds for bodies kept in memory; passing it ends the transfer with an error. A body saved to a
// file has no such limit.
constexpr size_t longestBody = 256 << 20;

// A fast download must not hold the frame up. In one round the library reads up to a hundred buffers of each transfer.
constexpr long bufferSize = 32 << 10;
constexpr int roundsInAFrame = 64;
// Looked at between rounds, so a frame can take in somewhat more.
constexpr int64_t bytesInAFrame = 2 << 20;

std::string fitToTravel(std::string_view url) {
    std::string fit;
    for (const char c : url) {
        // The cast keeps bytes from 0x80 up, as in UTF-8, from counting as negative and being
        // encoded. "a b#c" becomes "a%20b%23c".
        if (uint8_t(c) <= ' ' || c == '#' || c == '\x7f')
            fit += percentEncode({&c, 1});
        else
            fit += c;
    }
    return fit;
}

// Rounded up because curl gives 0 a meaning of its own: 0.0004 s becomes 1 ms, not "no limit".
long milliseconds(double seconds) {
    return std::lround(std::ceil(seconds * 1000));
}

}  // namespace

// One request on its way. The library's callbacks only collect; the game's run later, from `report`.
class Http::Transfer {
public:
    Transfer(CURLM* multi, Owner sender, Request request)
        : owner(std::move(sender)), request_(std::move(request)), multi_(multi), easy_(curl_easy_init()) {
        // A file that can't be opened leaves the stream failed. The first write then ends the
        // transfer, and `finish` makes even an empty answer a write error.
        if (!request_.saveTo.empty()) file_.open(request_.saveTo, std::ios::binary);
        configure();
        if (curl_multi_add_handle(multi_, easy_) != CURLM_OK) finish(CURLE_FAILED_INIT);
    }
    // Curl holds `this` as private data and as the target of writes, so a transfer must keep its
    // address. The list builds it in place.
    Transfer(const Transfer&) = delete;
    ~Transfer() {
        stop();
        curl_easy_cleanup(easy_);
    }

    static Transfer& of(CURL* easy) {
        void* transfer = nullptr;
        curl_easy_getinfo(easy, CURLINFO_PRIVATE, &transfer);
        return *static_cast<Transfer*>(transfer);
    }

    void stop() {
        owner = {};
        curl_multi_remove_handle(multi_, easy_);
        file_.close();
    }

    void finish(CURLcode result) {
        finished_ = true;
        // Closing flushes, so a full disk shows in the next line. A stream that was never opened
        // must not be closed: that would set its fail bit and spoil every reply kept in memory.
        if (file_.is_open()) file_.close();
        if (!file_) result = CURLE_WRITE_ERROR;
        long status = 0;
        curl_easy_getinfo(easy_, CURLINFO_RESPONSE_CODE, &status);
        if (result == CURLE_OK && status < 200) result = CURLE_WEIRD_SERVER_REPLY;
        if (result == CURLE_OK)
            reply_.status = int(status);
        else
            reply_ = {.error = curl_easy_strerror(result)};
    }

    void report() {
        const bool finished = finished_;  // the progress handler may send, and so move this transfer on
        // Marked as reported before the handler runs, since a `send` in there can bring in more
        // bytes, which are then reported next time.
        if (owner && std::exchange(reported_, received_) != received_) {
            curl_off_t total = 0;
            // Curl answers -1 for an unknown length, which is passed on as 0.
            curl_easy_getinfo(easy_, CURLINFO_CONTENT_LENGTH_DOWNLOAD_T, &total);
            guarded([&] { request_.onProgress(received_, std::max<int64_t>(total, 0)); });
        }
        // The owner is emptied before the handler runs, so the end is told once. If the progress
        // handler has aborted this transfer, it is empty already and nothing is told.
        if (finished && std::exchange(owner, {})) guarded([&] { request_.onDone(reply_); });
    }

    bool waits() const { return owner && !finished_; }
    int64_t received() const { return received_; }

    Owner owner;  // empty: over, and to be cleared away

private:
    template <class Value>
    void set(CURLoption option, Value value) {
        // Takes variable arguments and converts none of them, so each value must already have the
        // type curl reads, hence `1L` and `lround`.
        curl_easy_setopt(easy_, option, value);
    }

    // Curl copies the strings, so temporaries will do; for the form that takes the COPY variant of
    // the option. Redirects may lead from http to https but never back from https.
    void configure() {
        set(CURLOPT_PRIVATE, this);
        set(CURLOPT_URL, fitToTravel(request_.url).c_str());
        set(CURLOPT_PROTOCOLS_STR, "http,https");
        set(CURLOPT_REDIR_PROTOCOLS_STR, request_.url.starts_with("https:") ? "https" : "http,https");
        set(CURLOPT_FOLLOWLOCATION, 1L);
        set(CURLOPT_MAXREDIRS, 5L);
        set(CURLOPT_NOSIGNAL, 1L);
        set(CURLOPT_TIMEOUT_MS, milliseconds(request_.timeout));
        set(CURLOPT_CONNECTTIMEOUT_MS, milliseconds(request_.silenceTimeout));
        set(CURLOPT_LOW_SPEED_LIMIT, 1L);
        set(CURLOPT_LOW_SPEED_TIME, std::lround(std::ceil(request_.silenceTimeout)));
        set(CURLOPT_BUFFERSIZE, bufferSize);
        set(CURLOPT_WRITEFUNCTION, &receive);
        set(CURLOPT_WRITEDATA, this);
        if (request_.form) set(CURLOPT_COPYPOSTFIELDS, encodeQuery(*request_.form).c_str());
        // An empty proxy also overrides one set in the environment, which couldn't reach this
        // device's own loopback address.
        if (const auto url = Url::parse(request_.url); url && url->loopback()) set(CURLOPT_PROXY, "");
    }

    static size_t receive(char* bytes, size_t, size_t count, void* self) {
        // Any count other than the one given makes curl end the transfer with a write error.
        return static_cast<Transfer*>(self)->keep({bytes, count}) ? count : 0;
    }

    bool keep(std::string_view bytes) {
        received_ += std::ssize(bytes);
        if (!request_.saveTo.empty()) return file_.write(bytes.data(), std::ssize(bytes)).good();
        return reply_.body.append(bytes).size() <= longestBody;
    }

    Request request_;
    CURLM* multi_;
    CURL* easy_;
    std::ofstream file_;
    Reply reply_;
    int64_t received_ = 0, reported_ = 0;
    bool finished_ = false;
};

Http::Http() {
    curl_global_init(CURL_GLOBAL_DEFAULT);
    multi_ = curl_multi_init();
}

Http::~Http() {
    // Each transfer takes itself out of the multi handle, so they must go before it does.
    transfers_.clear();
    curl_multi_cleanup(multi_);
    curl_global_cleanup();
}

void Http::send(Owner owner, Request request) {
    if (!owner) return;
    transfers_.emplace_back(multi_, std::move(owner), std::move(request));
    exchangeBytes();
}

void Http::abort(const Mortal& owner) {
    for (Transfer& transfer : transfers_)
        if (transfer.owner.get() == &owner) transfer.stop();
}

size_t Http::underWay() const {
    return size_t(std::ranges::count_if(transfers_, [](const Transfer& transfer) { return bool(transfer.owner); }));
}

size_t Http::unanswered() {
    if (!transfers_.empty()) exchangeBytes();
    return size_t(std::ranges::count_if(transfers_, &Transfer::waits));
}

// What callbacks send joins the list's end and is reported in a later frame.
void Http::step() {
    if (transfers_.empty()) return;
    exchangeBytes();
    auto transfer = transfers_.begin();
    // Counted beforehand, so that requests sent by these callbacks wait for a later frame.
    for (size_t count = transfers_.size(); count > 0; --count) transfer++->report();
    transfers_.remove_if([](const Transfer& over) { return !over.owner; });
}

// Goes on while the library has something to do without waiting: one round only makes one step of each transfer.
void Http::exchangeBytes() {
    // Owners can die without a call to `abort`; their transfers leave curl here, before it works
    // on them again.
    for (Transfer& transfer : transfers_)
        if (!transfer.owner) transfer.stop();
    const auto received = [this] {
        return std::transform_reduce(transfers_.begin(), transfers_.end(), int64_t(0), std::plus(),
                                     std::mem_fn(&Transfer::received));
    };
    const int64_t enough = received() + bytesInAFrame;
    for (int round = 0; round < roundsInAFrame && received() < enough; ++round) {
        int running = 0, ready = 0;
        long idleFor = 0;
        curl_multi_perform(multi_, &running);
        curl_multi_wait(multi_, nullptr, 0, 0, &ready);
        curl_multi_timeout(multi_, &idleFor);
        // Stops when nothing runs, or when no socket is ready and curl doesn't ask to be called
        // again at once, which it does with a timeout of 0.
        if (running == 0 || (ready == 0 && idleFor != 0)) break;
    }
    int left = 0;
    while (const CURLMsg* message = curl_multi_info_read(multi_, &left))
        Transfer::of(message->easy_handle).finish(message->data.result);
}
