#include <algorithm>

#include "app/Data/Dict/DICT.h"
#include "app/Data/Heroes/CardData.h"
#include "app/Data/Player/PowerChange.h"
#include "app/Data/Player/SubmitInfoManager.h"
#include "app/Data/Player/UserData.h"
#include "app/Language/Language.h"
#include "app/Openers.h"
#include "app/Session.h"
#include "app/scenes/UI/Login/LogonScene.h"
#include "app/scenes/UI/Login/UpdateConfig.h"
#include "app/scenes/Utility/SceneSwitch.h"
#include "engine/draw/ProgressBar.h"
#include "engine/text/Label.h"

namespace {

constexpr Request chain[]{
    Req::GetBaseData,         Req::DungeonInfo,         Req::GWLGWInfo,           Req::StarStarInfo,
    Req::GachaGetGachaInfo,   Req::FriendGetFriendList, Req::ActiveTimeAwardInfo, Req::MainPublicizePic,
    Req::ActiveGetActiveInfo, Req::KREQNotice,          Req::MainActivesTime,     Req::WorshipWorshipInfo,
};
constexpr int reqCount = std::size(chain) - 1;  // the notices don't move the bar

void finishLogin() {
    SubmitInfoManager::loginEvent();
    the<CardData>().updateCardAttributes();
    the<Session>().HASLOGIN = true;
    the<PowerChange>().watchLeader();
}

}  // namespace

void LogonScene::updateConfig() {
    if (updater_) updater_->remove();
    updater_ = addHomeChild(make<UpdateConfig>());
    updater_->onProgress = [this](size_t done, size_t all) {
        ui_.get("enterNode").visible = false;
        ui_.get("tablesProgress").visible = true;
        ui_.get<Label>("tablesText").setText(Language::getLanText("logonSenceTables", done, all));
        ui_.get<ProgressBar>("tablesBar").setPercent(100.0 * double(done) / double(all));
    };
    updater_->onDone = [this] { cbUpdateConfig(); };
    updater_->onRefused = [this] { roadRefused(); };
    updater_->startUpdate();
}

void LogonScene::cbUpdateConfig() {
    bindTables();
    requestBaseData();
}

void LogonScene::requestBaseData() {
    if (the<UserData>().getUserInfo().newbie_step_ != 0) return sendChainStep(chain[0]);
    logonLayer_->visible = false;
    const auto createLeader = [this] { openCreatePlayer(whileAlive([this] { sendChainStep(chain[0]); })); };
    checkDownloadSplitRes(whileAlive(createLeader), SplitDownload::login);
}

void LogonScene::sendChainStep(Request request) {
    send(request, request == Req::ActiveTimeAwardInfo ? Json{{"next_time_gap", 0}} : Json());
}

void LogonScene::takeChainReply(Request request) {
    const Request* step = std::ranges::find(chain, request);
    if (step == std::end(chain)) return;
    if (request != Req::KREQNotice) loadProgress(100.0 * reqIdx_++ / reqCount, Motion::animated);
    if (++step != std::end(chain)) return sendChainStep(*step);
    finishLogin();
    loadSuccess();
}

void LogonScene::loadSuccess() {
    loadProgress(100);
    checkDownloadSplitRes(whileAlive(SceneSwitch::enterMainScene), SplitDownload::login);
}
