/*
 * Answers HTTP requests and chat frames from one shared world, one at a time. A request enters
 * through handlers, takes the mutex in inTurn, and is sorted by its path in answer; what no other
 * service claims is read as a game request. Each service draws from a plan of faults, and
 * answerDespite puts the drawn fault in place of the work or round it. Game requests from the chat
 * room come back through replyTo, already under the lock. The public methods that touch shared
 * state take the same mutex, while the private ones after inTurn count on its being held.
 */
#include "server/GameServer.h"

#include <chrono>

#include "rules/Calendar.h"
#include "server/Logic.h"
#include "server/RealmHours.h"
#include "server/families/trade/TopUp.h"
#include "server/services/AccountPlatform.h"
#include "server/services/Support.h"

namespace {

using Answer = HttpServer::Answer;

constexpr std::string_view tablesPath = "/config/";
// 64 << 10 is 65,536 bytes, and bounds a request's target and body taken together.
constexpr size_t requestsRemembered = 100, longestRemembered = 64 << 10;
constexpr size_t longestChatFrame = 64 << 10;

// With the first bytes of a reply: a client that hears nothing at all on a kept connection silently opens another.
Answer brokenOff() {
    // It promises 100 bytes of body and holds one, so the client can't take it for a whole reply.
    return {.body = "HTTP/1.1 200 OK\r\nContent-Length: 100\r\n\r\n{", .kind = Answer::raw};
}

// The first ranking needs everybody's strength at once.
std::unique_ptr<World> openWorld(const GameServer::Options& options) {
    std::unique_ptr<World> world(new World{Content(options.resources), Accounts(options.saves),
                                           options.seed ? Random(*options.seed) : Random()});
    for (const auto& [uid, account] : world->accounts.byUid())
        if (account.hasLeader()) world->accounts.strengthOf(account, world->content);
    return world;
}

int64_t zoneFor(const GameServer::Options& options) {
    // A zone that is asked for wins. A caller's own clock gets a fixed zone, so that its hours
    // don't depend on the setting of the machine.
    if (options.zone) return *options.zone;
    return options.now ? Calendar::gameZone * Calendar::hour : RealmHours::devicesZone();
}

}  // namespace

// Members are built in the order in which the header declares them. The later ones read options_,
// as the parameter has been moved from, and world_ must stand before the shift, the platform and
// the chat room, which are made from it.
GameServer::GameServer(Options options)
    : options_(std::move(options)),
      world_(openWorld(options_)),
      shift_(RealmHours::shiftIn(world_->accounts, zoneFor(options_))),
      routes_(std::make_unique<Routes>(allRoutes())),
      platform_(std::make_unique<AccountPlatform>(*world_, options_.platformKey, options_.passwordKey)),
      chatRoom_(*world_, [this](const Incoming& in) { return replyTo(in); }),
      http_(handlers(), options_.port, longestChatFrame) {
    // The address is known only once http_ has its port. The server may be answering by then,
    // hence the lock.
    withWorld([&](World& world) { world.address = address(); });
}

// Defined here because the header only declares the types that its unique_ptrs hold, and deleting
// them needs the whole types.
GameServer::~GameServer() = default;

HttpServer::Handlers GameServer::handlers() {
    const auto locked = [this](auto work) {
        return [this, work](const auto&... event) {
            const std::scoped_lock lock(mutex_);
            work(event...);
        };
    };
    return {.onRequest = [this](const HttpServer::Request& request) { return inTurn([&] { return answer(request); }); },
            .onOpen = locked([this](const HttpServer::SocketPtr& peer) { chatRoom_.opened(peer); }),
            .onMessage = locked([this](const HttpServer::SocketPtr& peer, const std::string& text) {
                chatRoom_.received(peer, text, int64_t(now()), chatFaults_.draw(Req::ChatSendSay));
            }),
            .onClose = locked([this](const HttpServer::SocketPtr& peer) { chatRoom_.closed(peer); })};
}

double GameServer::now() const {
    const std::chrono::duration<double> devices = std::chrono::system_clock::now().time_since_epoch();
    // The shift is added to either clock. Callers that cast to int64_t drop the fraction, while
    // the due times of late replies keep it.
    return (options_.now ? options_.now() : devices.count()) + double(shift_);
}

// So is whatever it leaves for later.
Answer GameServer::inTurn(const std::function<Answer()>& ask) {
    // The lock ends with this call. A later step is wrapped so that it takes the lock afresh when
    // it runs, and so is any step that this one leaves in turn. The mutex isn't recursive, so
    // nothing inside may call a method that locks.
    const std::scoped_lock lock(mutex_);
    Answer answer = ask();
    if (answer.then) answer.then = [this, then = std::move(answer.then)] { return inTurn(then); };
    return answer;
}

Answer GameServer::answer(const HttpServer::Request& request) {
    if (request.path().starts_with(tablesPath)) {
        const auto sendTable = [&] { return answerTable(request.path().substr(tablesPath.size())); };
        return answerDespite(downloadFaults_.draw(std::nullopt), sendTable);
    }
    if (Packages::serves(request.path()))
        return answerDespite(downloadFaults_.draw(std::nullopt),
                             [&] { return packages_.answer(request.path(), world_->content); });
    if (AccountPlatform::serves(request.path()))
        return answerDespite(platformFaults_.draw(std::nullopt),
                             [&] { return platform_->answer(request.path(), request.query(), int64_t(now())); });
    if (Support::serves(request.path()))
        return answerDespite(platformFaults_.draw(std::nullopt), [&] {
            return Answer{.body = Support::answer(*world_, request.path(), request.query(), int64_t(now())).dump()};
        });
    if (PaymentProvider::serves(request.path()))
        return answerDespite(platformFaults_.draw(std::nullopt), [&] {
            return Answer{
                .body = PaymentProvider::answerMyCardSync(*world_, request.body, options_.myCardKey, int64_t(now()))};
        });

    const auto form = request.method == "POST" ? std::optional<std::string_view>(request.body) : std::nullopt;
    const std::optional<Incoming> in = Incoming::read(request.target, form, options_.signKey);
    if (!in) return {.status = 404};
    // A longer request is still answered, only not remembered. One that isn't trusted is
    // remembered too.
    if (request.target.size() + request.body.size() <= longestRemembered) received_.push_back(*in);
    if (received_.size() > requestsRemembered) received_.pop_front();
    return answerDespite(faults_.draw(in->request), [&] { return answerGame(*in); });
}

// All areas have the same tables.
Answer GameServer::answerTable(std::string_view areaAndName) const {
    // "3_heroes" asks for "heroes", and "3_a_b" for "a_b". Without an underscore npos + 1 wraps to
    // 0, and the whole name is used.
    const std::optional<std::string> text = world_->content.tableText(areaAndName.substr(areaAndName.find('_') + 1));
    return text ? Answer{.body = *text} : Answer{.status = 404};
}

Json GameServer::replyTo(const Incoming& in) {
    world_->inhabitants.forgetFarLords();
    return answerRequest(*world_, *routes_, in, int64_t(now()));
}

Answer GameServer::answerGame(const Incoming& in) {
    const Json reply = replyTo(in);
    // Comes after the handlers, so that the room sees the world as this request left it, even if a
    // fault then loses the reply.
    chatRoom_.tellNews();
    return {.body = reply.dump()};
}

// The first three kinds return without calling act, so the world stays as it was. A lost or late
// reply comes after the work is done, and its changes stay.
Answer GameServer::answerDespite(const std::optional<Fault>& fault, const std::function<Answer()>& act) {
    if (!fault) return act();
    switch (fault->kind) {
    // Here the code is the envelope's return code; in the next case it is the HTTP status.
    case Fault::Kind::refuse: return {.body = envelope(fault->code, {{"msg", fault->text}}, int64_t(now())).dump()};
    case Fault::Kind::answer: return {fault->code, fault->text};
    case Fault::Kind::lostRequest: return brokenOff();
    case Fault::Kind::lostReply:
    case Fault::Kind::late: break;
    }
    Answer answer = act();
    // The work isn't finished yet, so the fault is carried along until a step leaves nothing for
    // later. It is copied, since the caller's may be gone by then.
    if (answer.then) {
        answer.then = [this, fault, then = std::move(answer.then)] { return answerDespite(fault, then); };
        return answer;
    }
    if (fault->kind == Fault::Kind::lostReply) return brokenOff();
    // The lambda keeps its own copy of the due time, so clearing lateUntil_ doesn't disturb it. A
    // delay of 3 seconds at 1000.5 holds the reply until 1003.5.
    answer.heldWhile = [this, due = lateUntil_.emplace_back(now() + fault->seconds)] { return now() < due; };
    return answer;
}

void GameServer::serve(Request request, Routes::Handler handler) {
    const std::scoped_lock lock(mutex_);
    // A request may have several handlers, which run one after another; all of them go, so that
    // the new one stands alone.
    routes_->handlers.erase(request);
    routes_->on(request, std::move(handler));
}

void GameServer::failNext(const Fault& fault, int times) {
    const std::scoped_lock lock(mutex_);
    faults_.next(fault, times);
}

// Chat frames draw from a plan of their own, so a fault for that one request is put there.
void GameServer::fail(Request request, const Fault& fault, int times) {
    const std::scoped_lock lock(mutex_);
    (request == Req::ChatSendSay ? chatFaults_ : faults_).on(request, fault, times);
}

// Tables and packages draw from the same plan, so either may meet the fault.
void GameServer::failDownloads(const Fault& fault, int times) {
    const std::scoped_lock lock(mutex_);
    downloadFaults_.next(fault, times);
}

void GameServer::failPlatform(const Fault& fault, int times) {
    const std::scoped_lock lock(mutex_);
    platformFaults_.next(fault, times);
}

void GameServer::onConsole(std::function<void(const std::string&)> console) {
    const std::scoped_lock lock(mutex_);
    platform_->console = std::move(console);
}

void GameServer::failShare(double share, uint64_t seed, std::vector<Fault> faults) {
    const std::scoped_lock lock(mutex_);
    // Of their own: which of a request and a line comes first may differ from run to run.
    chatFaults_.share(share, seed + 1, faults);
    // Moved only now: the chat's plan needed the list first.
    faults_.share(share, seed, std::move(faults));
}

void GameServer::forgetFaults() {
    const std::scoped_lock lock(mutex_);
    // The plans for downloads and for the platform stay.
    faults_ = chatFaults_ = {};
}

size_t GameServer::repliesHeldBack() {
    const std::scoped_lock lock(mutex_);
    // The opposite of the test that holds a reply back, so a reply due exactly now no longer
    // counts.
    std::erase_if(lateUntil_, [this](double due) { return due <= now(); });
    return lateUntil_.size();
}

bool GameServer::chatInStep(std::string_view uid, int received, int sent) {
    const std::scoped_lock lock(mutex_);
    return chatRoom_.inStep(uid, received, sent);
}

void GameServer::dropChats() {
    const std::scoped_lock lock(mutex_);
    chatRoom_.dropAll();
}

std::deque<Incoming> GameServer::takeReceived() {
    const std::scoped_lock lock(mutex_);
    return std::exchange(received_, {});
}
