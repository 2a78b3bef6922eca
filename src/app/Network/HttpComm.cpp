/*
 * Numbers the game's requests, sends them over HTTP and follows them until their transfers end.
 * sendRequest turns away doubles, files the errand in errands_ and hands it to transmit, which
 * leaves only the number with the transfer's callback. transferDone finds the errand again by that
 * number and passes it to dataParse when data came, to showException for an error to be shown, or
 * through autoRetry back to transmit. The number stays the same over resends, so it names the
 * errand both in the list and at the server.
 */
#include "app/Network/HttpComm.h"

#include <algorithm>

#include "app/Language/Language.h"
#include "app/MyApp.h"
#include "app/Network/ServerClock.h"
#include "app/Session.h"
#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "engine/base/Settings.h"
#include "engine/device/Clock.h"
#include "engine/net/Http.h"
#include "engine/scene/Input.h"
#include "rules/protocol/SignedQuery.h"

namespace {

constexpr char reservedRetryTimeKey[] = "reservedRetryTime";
constexpr int retryTimesReservedAtOnce = 100;
constexpr int failuresBeforeDialog = 3;

// Drawn anew at each call and not derived from the request; the signature over the content is
// added by transferFor.
std::string getSigData() {
    constexpr std::string_view alphabet = "0123456789abcdefghijklmnopqrstuvwxyz";
    std::string sig(33, ' ');
    std::ranges::generate(sig, [&] { return the<Random>().pick(alphabet); });
    return sig;
}

std::string_view phoneType() {
    const TargetSystem system = the<MyApp>().pTag;
    return system == TargetSystem::desktop ? "mac" : system == TargetSystem::android ? "android" : "ios";
}

Http::Request transferFor(Request request, const Json& data, int64_t retrytime) {
    const MyApp& app = the<MyApp>();
    const std::string method(Requests::methodOf(request));
    const std::string timestamp = std::to_string(the<ServerClock>().getTimeStamp());
    Http::Request transfer{.url = Requests::has(request, Requests::infoServer) ? app.INFOURL : app.LOGICURL};
    transfer.timeout = transfer.silenceTimeout = app.settings.requestTimeout;
    // Both forms end where the next parameter can follow: a method m gives "m?" or
    // "api/?method=m&".
    transfer.url += Requests::has(request, Requests::plainPath) ? method + "?" : "api/?method=" + method + "&";
    if (Requests::has(request, Requests::formPost)) {
        transfer.form = {{"content", data.dump()}, {"timestamp", timestamp}, {"retrytime", std::to_string(retrytime)}};
        return transfer;
    }
    const std::string content = SignedQuery::contentOf(data);
    transfer.url += "content=" + content + "&timestamp=" + timestamp + "&retrytime=" + std::to_string(retrytime) +
                    "&signature=" + SignedQuery::signatureOf(method, content, app.settings.signKey);
    return transfer;
}

bool reachesStores(Request request) {
    return !Requests::has(request, Requests::infoServer) && !Requests::has(request, Requests::plainPath) &&
           !Requests::has(request, Requests::unmerged);
}

}  // namespace

// A number that came twice would make the server take a new request for a resend.
HttpComm::HttpComm(std::function<Json()> identity)
    : identity_(std::move(identity)),
      BASERETYTIME(std::max(int64_t(the<Clock>().now()), the<Settings>().getInt(reservedRetryTimeKey))) {}

// An errand is never its own repeat, as it may be compared with a list that holds it. The shown
// price and the number don't count.
bool HttpComm::Errand::repeats(const Errand& other) const {
    return this != &other && request == other.request && target.get() == other.target.get() && data == other.data;
}

// False means that nothing was sent and that the target will hear nothing of it.
bool HttpComm::sendRequest(Request request, RequestTarget& target, const Json& data, std::optional<Shown> shown) {
    Input& input = the<Input>();
    if (shown && shown->coins > 0 && input.repeatsDeed()) return false;
    Errand errand{.request = request, .target = target, .data = data.orElse(Json::object()), .shown = shown};
    const auto isEqual = [&](const Errand& other) { return errand.repeats(other); };
    if (!Requests::has(request, Requests::repeatable) && std::ranges::any_of(errands_, isEqual)) return false;
    // Asked only after the checks above, since it can empty unanswered_: a send that was turned
    // away must not lose the old numbers.
    const std::optional<int64_t> earlier = numberOfUnanswered(errand);
    errand.retrytime = earlier ? *earlier : nextRetryTime();
    transmit(errands_.emplace_back(std::move(errand)));
    input.noteDeed();
    return true;
}

// Who taps again after an error wants the same thing, not a second one. Under its old number the server tells what came
// of it, or acts for the first time.
std::optional<int64_t> HttpComm::numberOfUnanswered(const Errand& errand) {
    if (Requests::isAside(errand.request)) return std::nullopt;
    // From here on the list is emptied, whether something matches or not. The target isn't
    // compared, so a new screen can take up the old number, but a changed shown price gets a new
    // one.
    const std::vector<Errand> unanswered = std::exchange(unanswered_, {});
    const auto found = std::ranges::find_if(unanswered, [&](const Errand& other) {
        return other.request == errand.request && other.data == errand.data && other.shown == errand.shown;
    });
    return found == unanswered.end() ? std::nullopt : std::optional(found->retrytime);
}

bool HttpComm::isUnderWay(Request request, const RequestTarget& target) const {
    return std::ranges::any_of(
        errands_, [&](const Errand& errand) { return errand.request == request && errand.target.get() == &target; });
}

bool HttpComm::isAwaited(const std::function<bool(const RequestTarget&)>& sender) const {
    return std::ranges::any_of(errands_, [&](const Errand& errand) {
        const bool asksWhatItWouldBring = errand.data["show"].toBool() || errand.data["preview"].toBool();
        return !Requests::isAside(errand.request) && !asksWhatItWouldBring && errand.target && sender(*errand.target);
    });
}

Json HttpComm::getConfigInfo(const Json& data) const {
    const MyApp& app = the<MyApp>();
    return data.with(identity_())
        .with({{"platform", app.MYPlatform},
               {"sig", getSigData()},
               {"version", app.GAME_VERSION},
               {"phone_type", phoneType()},
               {"udid", app.IDFA},
               {"client_type", app.ClientType}});
}

Json HttpComm::fieldsOf(Errand& errand) const {
    Json fields = getConfigInfo(errand.data);
    if (errand.shown) fields = fields.with("shown_coin", errand.shown->coins);
    // Decided anew at every send, as merged clears missedAnswer_ only for an errand that did ask.
    errand.asksForAll = missedAnswer_ && reachesStores(errand.request);
    return errand.asksForAll ? fields.with("missed_answer", true) : fields;
}

bool HttpComm::getIsHttpBusy() const {
    return std::ranges::count(errands_, Errand::Phase::inFlight, &Errand::phase) > 0;
}

// Numbers are on the disk before they are used, since the program may be killed at any moment.
int64_t HttpComm::nextRetryTime() {
    Settings& settings = the<Settings>();
    // Say the clock and the stored number both start at 1000. The first call gives 1001 and stores
    // 1101, the calls up to 1101 write nothing, and 1102 stores 1202. After a kill at 1005 the
    // constructor starts from 1101 or a later clock, so no number comes back.
    if (++BASERETYTIME > settings.getInt(reservedRetryTimeKey)) {
        settings.set(reservedRetryTimeKey, BASERETYTIME + retryTimesReservedAtOnce);
        settings.flush();
    }
    return BASERETYTIME;
}

void HttpComm::transmit(Errand& errand) {
    errand.phase = Errand::Phase::inFlight;
    errand.showsConnecting = !Requests::has(errand.request, Requests::quiet);
    Http::Request transfer = transferFor(errand.request, fieldsOf(errand), errand.retrytime);
    transfer.onDone = [this, retrytime = errand.retrytime](const Http::Reply& reply) {
        transferDone(retrytime, reply.status, reply.body);
    };
    the<Http>().send(*this, std::move(transfer));
    updateDialog();
}

// It uses up a number, but travels under that of its first send.
void HttpComm::resend(Errand& errand) {
    nextRetryTime();
    transmit(errand);
}

void HttpComm::transferDone(int64_t retrytime, int status, const std::string& body) {
    // An errand in flight leaves the list only by way of this method, so find must succeed.
    Errand& errand = *find(retrytime);
    // Only the body of a 200 is parsed. 500 and 502 therefore get their dialog at once, while
    // other ends, even a 200 without a data object, count as lost and go to autoRetry.
    const Json reply = status == 200 ? Json::parse(body) : Json();
    logInfo(formatText("%s: status %d, code %d", Requests::methodOf(errand.request), status, reply["rc"].toInt()));

    if (errand.request == Req::KREQOpenId && the<Session>().ReCallOpenId) {
        takeOut(errand);
        updateDialog();
    } else if (reply["data"].isObject()) {
        dataParse(errand, reply);
    } else if (status == 500) {
        showException(errand, {Language::getLanText("exceptMsg2"), status, Remedy::leaveFight});
    } else if (status == 502) {
        showException(errand, {Language::getLanText("exceptMsg3"), status});
    } else if (autoRetry(errand)) {
        return;
    } else {
        showException(errand, {Language::getLanText("exceptMsg1"), status});
    }
    // The errand may have been taken out by now, so its reference must not be used here.
    transferEnded();
}

// The count runs 1, 2, 0: two losses are resent and the third brings the dialog. As requests share
// it, one whose first loss finds the count at 2 goes to the dialog at once.
bool HttpComm::autoRetry(Errand& errand) {
    autoRetryTime = (autoRetryTime + 1) % failuresBeforeDialog;
    if (autoRetryTime == 0) return false;
    resend(errand);
    return true;
}

HttpComm::Errand* HttpComm::find(int64_t retrytime) {
    const auto found = std::ranges::find(errands_, retrytime, &Errand::retrytime);
    return found == errands_.end() ? nullptr : &*found;
}

HttpComm::Errand HttpComm::takeOut(const Errand& errand) {
    // The copy comes first because errand can be the list's own element, which remove_if destroys;
    // the number to compare with must outlive it.
    Errand ended = errand;
    errands_.remove_if([&](const Errand& other) { return other.retrytime == ended.retrytime; });
    return ended;
}
