#include <algorithm>

#include "app/Language/Language.h"
#include "app/MyApp.h"
#include "app/Network/HttpComm.h"
#include "app/Network/NetDialog.h"
#include "app/Network/NetScene.h"
#include "app/Network/Replies.h"
#include "app/Network/ServerClock.h"
#include "app/Openers.h"
#include "engine/scene/Director.h"

using Language::getLanText;

namespace {

constexpr int unknownCode = -1;

NetScene* runningScene() {
    return dynamic_cast<NetScene*>(&the<Director>().running());
}

// Of the scene that runs now: a battle that the player has begun by the time of the call is not the refused one.
WeakCallback<> wayOutOfFight() {
    NetScene* scene = runningScene();
    if (!scene || !scene->bFightScene) return {};
    return {*scene, [scene] { the<Director>().pop(*scene); }};
}

// Whatever goes wrong in showing it, the request must come to its end.
void toast(const std::string& text, const WeakCallback<>& onFinished = {}) {
    guarded([&] { showToast(text, onFinished); });
}

bool startsHotUpdate(const Json& block) {
    MyApp& app = the<MyApp>();
    return block["package_url"].exists() && app.pTag != TargetSystem::desktop && app.updateRes(block);
}

}  // namespace

void HttpComm::dataParse(Errand& errand, const Json& reply) {
    errand.answered = true;
    const Json data = reply["data"];
    const int64_t returnCode = reply["rc"].exists() ? reply["rc"].toInt(unknownCode) : 0;
    if (const int64_t now = reply["server_now"].toInt(); now > 0) the<ServerClock>().setServerNow(now);
    if (returnCode == 0 && data["msgEx"].exists()) toast(data["msgEx"].toText());

    if (startsHotUpdate(reply["package_version"])) return giveUp(errand);
    returnCode == 0 ? succeed(errand, data) : actOnRefusal(errand, returnCode, data);
}

void HttpComm::actOnRefusal(Errand& errand, int64_t returnCode, const Json& data) {
    const std::string message = data["msg"].toText();
    switch (returnCode) {
    case 5:
        merged(errand);
        the<Replies>().setUserData(data);
        toast(message);
        return outdated(errand);
    case 11:
    case 14: toast(message, wayOutOfFight()); return giveUp(errand);
    case 12:
        if (NetScene* scene = runningScene()) guarded([&] { scene->showQueueLayer(); });
        return giveUp(errand);
    case 7: return showException(errand, {message, 0, Remedy::leaveFight});
    case 15: return showException(errand, {message, 15, Remedy::leaveFight});
    case 20: return showException(errand, {getLanText("HttpCommTip1"), 20, Remedy::reLogin});
    case 30: return showException(errand, {getLanText("HttpCommTip2"), 0, Remedy::reLogon});
    case 99: return showNewVersionAlert(errand, data["app_url"].toText());
    default: return showException(errand, {message});
    }
}

// The sender acted by an older picture. A look that is refused doesn't lead to the next.
void HttpComm::outdated(const Errand& errand) {
    const bool wasLook = Requests::isAside(errand.request);
    giveUp(errand);
    if (!wasLook) the<Replies>().outdated();
}

void HttpComm::succeed(const Errand& errand, const Json& data) {
    merged(errand);
    const Json result = the<Replies>().succeed(errand.request, data, errand.data);
    const Errand ended = takeOut(errand);
    const Errand* outdated = failedRepeatOf(ended);
    outdated ? giveUp(*outdated) : updateDialog();
    if (ended.target) guarded([&] { ended.target->hear(ended.request, ended.data, &result); });
}

void HttpComm::giveUp(const Errand& errand) {
    const Errand ended = takeOut(errand);
    updateDialog();
    tellRefused(ended);
}

// Such a reply brings the whole state to who has asked for it.
void HttpComm::merged(const Errand& errand) {
    if (errand.asksForAll) missedAnswer_ = false;
}

void HttpComm::tellRefused(const Errand& ended) {
    ++refusals;
    if (!ended.answered && !Requests::isAside(ended.request)) {
        unanswered_.push_back(ended);
        missedAnswer_ = true;
    }
    the<Replies>().releaseThrottle();
    if (ended.target) guarded([&] { ended.target->hear(ended.request, ended.data, nullptr); });
}

const HttpComm::Errand* HttpComm::failedRepeatOf(const Errand& errand) const {
    const auto found = std::ranges::find_if(
        errands_, [&](const Errand& other) { return other.phase == Errand::Phase::failed && other.repeats(errand); });
    return found == errands_.end() ? nullptr : &*found;
}

void HttpComm::showException(Errand& errand, Error error) {
    // A request that is repeated on a timer would pile up its errors.
    if (failedRepeatOf(errand)) return giveUp(errand);
    Errand failed = takeOut(errand);
    failed.phase = Errand::Phase::failed;
    failed.showsConnecting = false;
    failed.error = std::move(error);
    errands_.push_back(std::move(failed));
    updateDialog();
}

// The connecting box stays under the alert.
void HttpComm::showNewVersionAlert(Errand& errand, const std::string& address) {
    errand.phase = Errand::Phase::alerting;
    const HostBridge::Alert alert{getLanText("HttpCommTip3"), getLanText("HttpCommTip4"), {getLanText("CommSure")}};
    the<HostBridge>().alert(alert, *this, [this, address, retrytime = errand.retrytime](int button) {
        if (button == 0 && !address.empty()) the<HostBridge>().openUrl(address);
        if (const Errand* alerted = find(retrytime)) giveUp(*alerted);
    });
}

void HttpComm::cbConnectDlg(int64_t retrytime) {
    Errand& errand = *find(retrytime);
    const Remedy remedy = errand.error.remedy;
    if (remedy == Remedy::resend) return resend(errand);
    giveUp(errand);
    if (remedy == Remedy::leaveFight) wayOutOfFight()();
    if (remedy == Remedy::reLogin) the<MyApp>().reLogin();
    if (remedy == Remedy::reLogon) the<MyApp>().reLogon();
}

// Scenes call this while they exit, when nothing may be opened: senders are told, and the next error is shown, a
// frame later.
void HttpComm::removeDlg() {
    for (Errand& errand : errands_) errand.showsConnecting = false;
    if (dialogsErrand_)
        the<Director>().post(whileAlive([this, ended = takeOut(*find(*dialogsErrand_))] { tellRefused(ended); }));
    closeDialog();
    updateDialogSoon();
}

// Shows the oldest error, else the connecting box while some request wants it, else nothing.
void HttpComm::updateDialog() {
    const auto oldest = std::ranges::find(errands_, Errand::Phase::failed, &Errand::phase);
    const Errand* failed = oldest == errands_.end() ? nullptr : &*oldest;
    if (!failed && std::ranges::none_of(errands_, &Errand::showsConnecting)) return closeDialog();
    if (dialog_ && (failed ? dialogsErrand_ == failed->retrytime : !dialogsErrand_)) return;
    closeDialog();
    the<Director>().running().running() ? openDialog(failed) : updateDialogSoon();
}

void HttpComm::updateDialogSoon() {
    the<Director>().post(whileAlive([this] { updateDialog(); }));
}

void HttpComm::openDialog(const Errand* failed) {
    // Also a scene that doesn't call `removeDlg` must not take an unanswered error out of sight.
    NetDialog dialog{.onGone = whileAlive([this] {
                         if (dialog_ || dialogsErrand_) removeDlg();
                     })};
    if (failed) {
        const int64_t retrytime = *(dialogsErrand_ = failed->retrytime);
        dialog.state = NetDialog::State::error;
        dialog.message = failed->error.message;
        dialog.status = failed->error.status;
        dialog.onConfirm = [this, retrytime] { cbConnectDlg(retrytime); };
        if (failed->error.remedy == Remedy::resend) dialog.onClose = [this, retrytime] { giveUp(*find(retrytime)); };
    }
    dialog_ = openConnectDlg(std::move(dialog));
}

void HttpComm::closeDialog() {
    dialogsErrand_.reset();
    if (const Weak<Node> dialog = std::exchange(dialog_, {})) dialog->remove();
}
