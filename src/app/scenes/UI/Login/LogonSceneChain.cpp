/*
 * Takes the start scene from an accepted login to the main scene: first the configuration tables,
 * then the base data as a chain of requests, then the downloaded resources. updateConfig hands
 * over to cbUpdateConfig, whose requestBaseData sends the chain's first step. Each reply lands in
 * takeChainReply, which sends the step after it, until loadSuccess enters the main scene.
 */
#include <algorithm>

#include "app/Data/Dict/DICT.h"
#include "app/Data/Player/UserData.h"
#include "app/Language/Language.h"
#include "app/Openers.h"
#include "app/scenes/UI/Login/CreatePlayerLayer.h"
#include "app/scenes/UI/Login/LoginChain.h"
#include "app/scenes/UI/Login/LogonScene.h"
#include "app/scenes/UI/Login/UpdateConfig.h"
#include "app/scenes/Utility/SceneSwitch.h"
#include "engine/draw/ProgressBar.h"
#include "engine/draw/Renderer.h"
#include "engine/text/Label.h"

void LogonScene::updateConfig() {
    // An updater left from an earlier login goes first, so that only one reports to the scene.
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
    if (Renderer* renderer = theIfAny<Renderer>()) renderer->warmUp();  // while the player waits anyway
    const auto startChain = [this] { LoginChain::send(*this, LoginChain::steps().front()); };
    // A step of 0 opens the leader's creation first, and the chain waits for onCreated.
    if (the<UserData>().getUserInfo().newbie_step_ != 0) return startChain();
    logonLayer_->visible = false;
    const auto createLeader = [this, startChain] {
        creation_ = open<CreatePlayerLayer>(*this);
        creation_->onCreated = startChain;
    };
    checkDownloadSplitRes(whileAlive(createLeader), SplitDownload::login);
}

void LogonScene::takeChainReply(Request request) {
    const std::span<const Request> chain = LoginChain::steps();
    const auto reqCount = double(chain.size() - 1);  // the notices don't move the bar
    auto step = std::ranges::find(chain, request);
    if (step == chain.end()) return;
    // The index grows after its use: with five steps, one of them the notices, and an index
    // starting at 0, the replies show 0, 25, 50 and 75, and loadSuccess sets 100.
    if (request != Req::KREQNotice) loadProgress(100.0 * reqIdx_++ / reqCount, Motion::animated);
    if (++step != chain.end()) return LoginChain::send(*this, *step);
    LoginChain::finish();
    loadSuccess();
}

void LogonScene::loadSuccess() {
    loadProgress(100);
    checkDownloadSplitRes(whileAlive(SceneSwitch::enterMainScene), SplitDownload::login);
}
