// What a hostile client costs those who do nothing wrong. It sends each request that the server knows, with one field
// at a time missing, of the wrong kind, huge, nested or negative; each answer is to come within 100 ms. Then it goes on
// beside eight honest players, in whose sight 99 answers in 100 are to take no longer, and it is told what the server's
// memory and file have grown by.
//     strangers [SECONDS]   of the second part; 60 unless given

#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/write.hpp>
#include <boost/beast/core/flat_buffer.hpp>
#include <boost/beast/http.hpp>

#include <algorithm>
#include <atomic>
#include <cstdio>
#include <ctime>
#include <fstream>
#include <thread>

#include "engine/base/Log.h"
#include "engine/base/Url.h"
#include "rules/protocol/SignedQuery.h"
#include "server/GameServer.h"
#include "server/Routes.h"
#include "server/Stranger.h"
#include "stage/TempFolder.h"

namespace {

using Clock = std::chrono::steady_clock;
using Tcp = boost::asio::ip::tcp;
namespace http = boost::beast::http;

// Of client and server together: what else the machine does counts little.
double processorMilliseconds() {
    return double(std::clock()) * 1000 / CLOCKS_PER_SEC;
}

double millisecondsSince(Clock::time_point start) {
    return std::chrono::duration<double, std::milli>(Clock::now() - start).count();
}

// One client's connection, opened anew when the server has ended it.
class Line {
public:
    explicit Line(const GameServer& server) : port_(uint16_t(Url::parse(server.address())->port)) {}

    // The status and body; status 0 when the server has ended it. Each request goes out at once and whole, so that no
    // time is the line's.
    std::pair<int, std::string> get(const std::string& target) {
        boost::system::error_code error;
        if (!socket_.is_open()) {
            buffer_.clear();
            socket_.connect({boost::asio::ip::address_v4::loopback(), port_});
            socket_.set_option(Tcp::no_delay(true));
        }
        boost::asio::write(socket_, boost::asio::buffer("GET /" + target + " HTTP/1.1\r\n\r\n"), error);
        http::response_parser<http::string_body> answer;
        answer.body_limit(boost::none);
        http::read(socket_, buffer_, answer, error);
        if (error || !answer.keep_alive()) socket_.close();
        if (error) return {};
        return {int(answer.get().result_int()), answer.get().body()};
    }

    std::pair<int, std::string> ask(Request request, const Json& fields) {
        const std::string method(Requests::methodOf(request)), content = SignedQuery::contentOf(fields);
        return get((Requests::has(request, Requests::plainPath) ? method + "?" : "api/?method=" + method + "&") +
                   "content=" + content + "&timestamp=1&retrytime=" + std::to_string(++retry_) +
                   "&signature=" + SignedQuery::signatureOf(method, content, DEFAULT_SIGN_KEY));
    }

private:
    static inline std::atomic<int64_t> retry_ = 0;
    const uint16_t port_;
    boost::asio::io_context context_{};
    Tcp::socket socket_{context_};
    boost::beast::flat_buffer buffer_{};
};

// What the game asks while somebody looks around in it.
const std::pair<Request, Json> usual[] = {
    {Req::GetBaseData, {}},
    {Req::MailGetMails, {}},
    {Req::FriendGetFriendList, {}},
    {Req::ActiveGetActiveInfo, {}},
    {Req::GuildGuildDetails, {}},
    {Req::SlgSlgInfo, {}},
    {Req::MainSingleTop, {{"top_type", "total_strength"}}},
    {Req::PvpGetPvpInfo, {}},
};

void playHonestly(const GameServer& server, int number, const std::atomic<bool>& isOver, std::vector<double>& times) {
    Line line(server);
    Json identity{{"open_id", "honest " + std::to_string(number)}, {"area_id", "11"}};
    identity = identity.with("uid", Json::parse(line.ask(Req::KREQLOGIN, identity).second)["data"]["uid"]);
    for (size_t i = size_t(number); !isOver; ++i) {
        const auto& [request, fields] = usual[i % std::size(usual)];
        const auto start = Clock::now();
        line.ask(request, identity.with(fields));
        times.push_back(millisecondsSince(start));
        std::this_thread::sleep_for(std::chrono::milliseconds(50));
    }
}

double megabytesInUse() {
    std::ifstream pages("/proc/self/statm");
    double all = 0, resident = 0;
    pages >> all >> resident;
    return resident * 4096 / 1e6;
}

double megabytesIn(const Path& folder) {
    double bytes = 0;
    for (const auto& file : std::filesystem::directory_iterator(folder)) bytes += double(file.file_size());
    return bytes / 1e6;
}

size_t accountsOf(GameServer& server) {
    return server.withWorld([](World& world) { return world.accounts.byUid().size(); });
}

}  // namespace

int main(int argc, char** argv) {
    const double seconds = argc > 1 ? std::stod(argv[1]) : 60;
    std::setvbuf(stdout, nullptr, _IOLBF, 0);
    redirectLog([](LogLevel, std::string_view) {});
    const TempFolder saves;
    const auto now = [] { return double(std::time(nullptr)); };
    GameServer server({.saves = saves.path(), .now = now, .seed = 1});
    std::vector<Stranger::Attack> attacks;
    Json identity;
    server.withWorld([&](World& world) {
        Stranger stranger(world, int64_t(now()));
        identity = stranger.identity();
        stranger.many = 50'000;
        for (const auto& [request, handler] : allRoutes().handlers)
            if (attacks.empty() || attacks.back().request != request)
                std::ranges::move(stranger.attacksOn(request), std::back_inserter(attacks));
        std::printf("%d of %d requests are accepted when they are sound\n", stranger.accepted, stranger.lookedAt);
    });

    Line line(server);
    std::vector<std::pair<double, std::string>> slowest;
    int failed = 0;
    for (const Stranger::Attack& attack : attacks) {
        const double start = processorMilliseconds();
        failed += line.ask(attack.request, identity.with(attack.fields)).first == 500;
        slowest.push_back({processorMilliseconds() - start, attack.name});
    }
    std::ranges::sort(slowest, std::greater{});
    std::printf("%zu hostile requests, %d with status 500; the slowest:\n", attacks.size(), failed);
    for (size_t i = 0; i < 15; ++i) std::printf("%8.1f ms  %s\n", slowest[i].first, slowest[i].second.c_str());

    std::atomic<bool> isOver = false;
    std::vector<std::vector<double>> times(8);
    std::vector<std::jthread> players;
    for (int i = 0; i < 8; ++i) players.emplace_back([&, i] { playHonestly(server, i, isOver, times[size_t(i)]); });
    const auto start = Clock::now();
    size_t sent = 0;
    for (int part = 0; part <= 4; ++part) {
        for (; millisecondsSince(start) < seconds * 1000 * part / 4; ++sent) {
            const Stranger::Attack& attack = attacks[sent % attacks.size()];
            line.ask(attack.request, identity.with(attack.fields));
        }
        std::printf("%6.0f s: %7zu hostile requests, %5zu accounts, %6.1f MB of memory, %6.1f MB on the disk\n",
                    seconds * part / 4, sent, accountsOf(server), megabytesInUse(), megabytesIn(saves.path()));
    }
    isOver = true;
    players.clear();

    std::vector<double> all;
    for (const auto& one : times) all.insert(all.end(), one.begin(), one.end());
    std::ranges::sort(all);
    std::printf("%zu requests of honest players: half within %.1f ms, 99 in 100 within %.1f ms, all within %.1f ms\n",
                all.size(), all[all.size() / 2], all[all.size() * 99 / 100], all.back());
}
