/*
 * Builds four slots once, with their figures, texts and buttons, and after that only switches what
 * depends on the user: which one is in use, usable, for sale or just on view. A tap can play a
 * movement, open the skill tip, change the form or ask for a purchase. Both requests come back to
 * `cbRequest`, which redraws the slots and, after a change of form, the screen around them too.
 */
#include "app/scenes/UI/Leader/Looks/MainHeroShaperNode.h"

#include "app/Common/Figures/ArmatureFile.h"
#include "app/Common/Prompts/PaidAction.h"
#include "app/Data/Dict/DICT.h"
#include "app/Data/Player/User.h"
#include "app/Data/Rules/LeaderLook.h"
#include "app/scenes/UI/Leader/MainHeroLayer.h"
#include "engine/base/Random.h"
#include "engine/figure/Figure.h"
#include "engine/figure/Figures.h"
#include "rules/leader/LeaderLooks.h"

namespace {

constexpr int slots = 4;

// Slot 3 stands for "3_leader"; the same ids are compared with the user's leader and owned forms.
std::string leaderOfSlot(int slot) {
    return std::to_string(slot) + "_leader";
}

std::string slotName(int slot) {
    return "shaperNode" + std::to_string(slot);
}

bool isOtherLeader(const std::string& id) {
    return !LeaderLooks::isBoughtForm(id) && id != user().leader_id_;
}

int64_t getNeedCoin(const std::string& formId) {
    return LeaderLooks::priceOfForm(the<DICT>().serverMainCfg, formId);
}

// Picks among the figure's own animations, so it needs no list of names; a figure without any goes
// on as it was.
void playAnyMovement(Figure& figure) {
    std::vector<std::string> names;
    for (const auto& [name, animation] : the<Figures>().get(figure.id())->animations) names.push_back(name);
    if (!names.empty()) figure.play(the<Random>().pick(names));
}

// What a form's hidden skill does, over its icon, until the next touch.
class FormSkillTip final : public CLayerBase {
public:
    FormSkillTip(std::string text, Point icon) : text_(std::move(text)), icon_(icon) {}

private:
    void initUI() override {
        loadCsbFile("CSB/MainCity/MainHero/FormSkillTip.csb");
        ui_.text("skillText", text_);
        Node& frame = ui_.root();
        // The frame grows with the text: a text 68 high gives a frame of 100, with the text placed
        // at 50.
        frame.size.height = ui_.get("skillText").size.height + 32;
        ui_.get("skillText").pos.y = frame.size.height / 2;
        // A tip over a high icon is held down so that its top stays within the limit. A negative
        // offset lowers that limit, a positive one doesn't raise it.
        const float highest = designSize.height + std::min(SCALEOFFSET(), 0.f) - frame.size.height;
        frame.pos = {icon_.x, std::min(icon_.y + 34, highest)};
    }
    void touchEnded(const Touch&) override { deleteMe(); }

    std::string text_;
    Point icon_;
};

}  // namespace

Owned<LeaderPage> makeShaperPage(MainHeroLayer& screen) {
    return make<MainHeroShaperNode>(screen);
}

void MainHeroShaperNode::initUI() {
    ui_.button("ruleBtnNode", {"IMGUI/Common/helpIcon.png"}, [] { CommonRules::showDlg("shaperRule"); });
    for (int slot = 1; slot <= slots; ++slot) buildSlot(ui_.part(slotName(slot)), leaderOfSlot(slot));
    updateUI();
}

void MainHeroShaperNode::buildSlot(const Ui& slot, const std::string& id) {
    const Json row = the<DICT>().getBaseLeaderCfgById(id);
    slot.text("formName", row["name"]);
    slot.text("descText", row["description"].toText("--"));

    // A bought form is passed once more as the last argument, while a leader leaves it empty. The
    // user's present look plays no part, so a slot's figure doesn't change with it.
    const std::string armature = ComFunc::getLeaderArmId(id, "", LeaderLooks::isBoughtForm(id) ? id : "");
    auto& figure = slot.keep<Figure>("figure", ArmatureFile::unit(armature));
    // Goes back to idle after one round, also when the movement picked by a tap is a looping one.
    figure.onComplete = figure.onLoopComplete = [&figure](const std::string&) { figure.play("idle"); };
    figure.play("idle");
    if (!isOtherLeader(id))
        slot.onTap(
            "figureTouch", [&figure] { playAnyMovement(figure); }, Click::silent);

    slot.picture("skillPicture", formatText("Img/Fight/ui/%sskill1.png", armature));
    slot.onTap("skill", [this, id, &icon = slot.get("skill")] {
        open<FormSkillTip>(*this, Language::getLanTable("TextShaDesc")[id].toText(),
                           icon.toNode(screen_, icon.size.center()));
    });

    slot.button("btnUse", {.picture = anniu(1), .text = getLanText("use"), .size = 35, .scale = 0.66f}, [this, id] {
        // A second tap is dropped until the first is answered.
        if (!isSending(Req::LeaderShapeshift)) send(Req::LeaderShapeshift, {{"shaper", id}});
    });
    slot.button("btnBuy", {.picture = anniu(5), .text = getLanText("buyText"), .size = 35, .scale = 0.66f},
                [this, id] { askToBuy(id); });
    slot.amount("price", "coin", getNeedCoin(id));
}

void MainHeroShaperNode::updateUI() {
    const std::string inUse = ComFunc::getShowLeader(user().leader_id_, user().shaper_);
    for (int number = 1; number <= slots; ++number) {
        const Ui slot = ui_.part(slotName(number));
        const std::string id = leaderOfSlot(number);
        // The player's own leader is usable without being owned as a form. So an unowned form gets
        // the cover and `forSale`, the other leader the cover and `notUse`, and the own leader the
        // use button while a bought form is in use.
        const bool isUsable = id == user().leader_id_ || std::ranges::count(user().owned_shaper_, id) > 0;
        slot.picture("cellbg", id == inUse ? "IMGUI/Common/cellOn.png" : "IMGUI/Common/cell.png");
        slot.show("usetip", id == inUse);
        slot.show("btnUse", id != inUse && isUsable);
        slot.show("cover", id != inUse && !isUsable);
        slot.show("notUse", isOtherLeader(id));
        slot.show("forSale", id != inUse && !isUsable && !isOtherLeader(id));
    }
}

void MainHeroShaperNode::askToBuy(const std::string& formId) {
    const auto ask = [this, formId](int64_t price, Callback<> yes) {
        const std::string formName = the<DICT>().getBaseLeaderCfgById(formId)["name"].toText();
        open<TipNode>(*this, TipNode::okCancel(getLanText("canBuyPlayerTip", price, formName), yes));
    };
    pay(*this,
        {.price = getNeedCoin(formId), .ask = ask, .request = Req::LeaderBuyShaper, .data = {{"shaper", formId}}});
}

void MainHeroShaperNode::cbRequest(Request request, const Json&) {
    if (request == Req::LeaderShapeshift) {
        screen_.shaperUp(MainHeroLayer::Fade::yes);
        screen_.updateUI();
    }
    updateUI();
}
