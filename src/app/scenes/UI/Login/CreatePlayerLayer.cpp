/*
 * Takes a new player from the intro card through a first battle to the choice of a leader and a
 * name. onEnter runs when the layer first appears and again when the battle scene is gone, and
 * flags tell it which step is due. The screen is built behind the battle, and the name lists are
 * asked for afterwards. Both the lists and the creation travel as MainGetName, so cbRequest looks
 * at what was sent to tell the replies apart. Any way to success ends in created, which calls
 * onCreated once.
 */
#include "app/scenes/UI/Login/CreatePlayerLayer.h"

#include "app/Common/Figures/ArmatureFile.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Campaign/DungeonData.h"
#include "app/Data/Player/RoleSubmission.h"
#include "app/Data/Player/SubmitInfoManager.h"
#include "app/Data/Player/User.h"
#include "app/Data/Rules/DisplayTexts.h"
#include "app/Data/Rules/HFunc.h"
#include "app/Data/Rules/PlayerName.h"
#include "app/Host/Channels.h"
#include "app/Host/Host.h"
#include "app/Openers.h"
#include "app/scenes/Newbie/NewBieInter.h"
#include "engine/figure/Figure.h"
#include "engine/figure/Figures.h"
#include "engine/figure/Particles.h"
#include "engine/widgets/TextField.h"
#include "rules/protocol/InputChecks.h"

namespace {

// What a leader shows off between two rests: not how he is beaten.
std::vector<std::string> movementsOf(const Figure& leader) {
    std::vector<std::string> movements;
    for (const auto& [name, animation] : the<Figures>().get(ArmatureFile::unit(leader.id()))->animations)
        if (name != "idle" && name != "hit" && name != "dead") movements.push_back(name);
    return movements;
}

}  // namespace

// ---- Before the choice

void CreatePlayerLayer::onEnter() {
    // Each flag is swapped as it is read, so the intro starts on the first entry alone and the
    // return runs once after the battle.
    if (!std::exchange(introShown_, true)) showIntro();
    if (std::exchange(battleEntered_, false)) returnFromBattle();
}

void CreatePlayerLayer::showIntro() {
    const NewBieInter::Texts texts{getLanText("createPlyerTip1"), getLanText("createPlyerTip2"),
                                   getLanText("createPlyerTip3")};
    addLBChild(make<NewBieInter>(texts)).onEnd = [this] { startFirstBattle(); };
}

void CreatePlayerLayer::startFirstBattle() {
    the<DungeonData>().setDungeonType(DungeonType::Newbie);
    the<Director>().push(makeFightScene());
    battleEntered_ = true;
    // Built while the battle scene lies on top, so that the screen and its light are there when
    // returnFromBattle needs them.
    buildScreen();
}

// The battle has ended in a white light, out of which the garden comes.
void CreatePlayerLayer::returnFromBattle() {
    MusicDirector::playMusic("sound/main.mp3");
    ui_.get("light").run(seq(fadeOut(0.8), hide()));
    after(0.2, [this] { askForNameLists(); });
}

// ---- The leader

void CreatePlayerLayer::buildScreen() {
    loadCsbFile("CSB/Logon/CreatePlayerLayer.csb");
    // Until the lists have come, both buttons ask for them again, which gives the player a way on
    // after a request that failed.
    ui_.button("nameBtnNode", {"IMGUI/Common/share.png"}, [this] { nameData ? proposeName() : askForNameLists(); });
    ui_.button("sureBtnNode", {anniu(5), getLanText("T_sure")}, [this] { nameData ? confirm() : askForNameLists(); });
    ui_.get<TextField>("nameTextField").setRule(nameRule());

    ui_.get("cPlayerShan").run(forever(rotateBy(1, 15)));
    auto& flourish = ui_.get("pgCardShow").add<Figure>(ArmatureFile::ui("gs"));
    flourish.onComplete = [&flourish](const std::string&) { flourish.visible = false; };
    flourish.play("Animation1");
    ui_.get("pgCardShow").add<Particles>("Particle/wujiang.plist").setScale(1.5f);
    ui_.get("petals").add<Particles>("Particle/honghuotiao.plist");
    addLeaderButtons();
}

void CreatePlayerLayer::addLeaderButtons() {
    BtnListNode::Items buttons;
    for (const int number : {1, 2})
        buttons.push_back({.spOn = formatText("IMGUI/LogonRes/cPlayer%dBtnon.png", number),
                           .spOff = formatText("IMGUI/LogonRes/cPlayer%dBtnoff.png", number),
                           .itag = number,
                           .pt = ui_.get(formatText("choice%d", number)).pos,
                           .fucb = [this](int chosen) { selectLeader(chosen); }});
    // The leader buttons start at number 1, in line with the default of leaderId.
    ui_.get("choices").add<BtnListNode>(std::move(buttons)).setState(1);
}

void CreatePlayerLayer::selectLeader(int number) {
    leaderId = formatText("%d_leader", number);
    ui_.show("cPlayer1", number == 1);
    ui_.show("cPlayer2", number == 2);
    ui_.text("Desc_Text", getLanText(number == 1 ? "CreatePlayerLayerTip2" : "CreatePlayerLayerTip3"));
    // The first selection is silent, for the flag is still false. takeNameLists plays the voice
    // once the lists are in.
    if (std::exchange(voiceAllowed_, true)) playVoice();
    showFigure();
    proposeName();
}

void CreatePlayerLayer::playVoice() const {
    MusicDirector::playEffectCV(
        formatText("sound/hero/%s0%d.mp3", HFunc::getLeaderArmId(leaderId), HFunc::random(1, 2)));
}

void CreatePlayerLayer::showFigure() {
    auto& figure = ui_.put<Figure>("figure", ArmatureFile::unit(HFunc::getLeaderArmId(leaderId)));
    // The figure alternates: the end of a movement starts "idle", and the end of "idle" starts the
    // next movement. Both callbacks are set, so the change comes whether the animation stops or
    // loops.
    figure.onComplete = figure.onLoopComplete = [this, &figure](const std::string& ended) {
        ended == "idle" ? playNextMovement(figure) : figure.play("idle");
    };
    movement_ = 0;
    playNextMovement(figure);
}

void CreatePlayerLayer::playNextMovement(Figure& figure) {
    const std::vector<std::string> movements = movementsOf(figure);
    // The counter is raised before use. With three movements and a start at 0 the order is 1, 2,
    // 0, 1, and a single movement is repeated.
    if (!movements.empty()) figure.play(movements[++movement_ % movements.size()]);
}

// ---- The name

void CreatePlayerLayer::askForNameLists() {
    if (!isSending(Req::MainGetName)) send(Req::MainGetName);
}

void CreatePlayerLayer::takeNameLists(const Json& lists) {
    nameData.emplace();
    // Blanks are taken out of the proposals, so "Ab Cd" is offered as "AbCd".
    for (const char* list : {"male", "female"})
        for (const Json& proposal : lists[list].items())
            std::erase((*nameData)[list].emplace_back(proposal.toText()), ' ');
    playVoice();
    ui_.show("nameTextField");
    proposeName();
}

void CreatePlayerLayer::proposeName() {
    if (!nameData) return;
    const std::vector<std::string>& names = (*nameData)[leaderId == "1_leader" ? "male" : "female"];
    // One counter serves both lists, which may differ in length. After the fourth name of one, a
    // switch to a list of three starts over at its first. An empty list leaves the counter at 1,
    // and getRestName supplies the name.
    if (proposal_ >= names.size()) proposal_ = 0;
    ++proposal_;
    ui_.text("nameTextField", names.empty() ? ComFunc::getRestName() : names[proposal_ - 1]);
}

void CreatePlayerLayer::confirm() {
    const std::string chosen = ui_.get<TextField>("nameTextField").text();
    if (chosen.empty()) return showToast(getLanText("nameWrong"));
    // A second press while the request is under way, or after the leader exists, sends nothing.
    if (created_ || isSending(Req::MainGetName)) return;
    send(Req::MainGetName, {{"leader_id", leaderId}, {"name", ComFunc::encodeURI(chosen)}});
}

void CreatePlayerLayer::cbRequest(Request, const Json& reply) {
    // Only the creation carries a leader_id; a reply to a request without one brings the name
    // lists.
    sent()["leader_id"].exists() ? created() : takeNameLists(reply);
}

// The server refuses a second leader, and so tells of a first whose reply was lost.
void CreatePlayerLayer::cbRefused(Request) {
    if (user().newbie_step_ > 0) created();
}

void CreatePlayerLayer::created() {
    // Reached from a reply as well as from a refusal, so the flag keeps the reports and onCreated
    // from running twice.
    if (std::exchange(created_, true)) return;
    ComFunc::submitPlayerData("createRole");
    SubmitInfoManager::registrationEvent();
    if (Channel::current().hearsOfNewRoles) Host::CreatRole(user().areaid_);
    ui_.show("nameTextField", false);
    onCreated();
}
