/*
 * Lets a member shake the guild's money tree, with a button or by shaking the device, and collect
 * its gold. doMoney() checks the price, notes the kind of shake and starts the animation; the
 * request goes out when that animation completes, and cbRequest() then shows the result and arms
 * the shake detector again. While the animation plays, shakes_ isn't empty, which holds back a
 * second shake and the collecting. updateUI() redraws the counters, buttons and tip from the
 * store. A ranking of the members has its own request and popup.
 */
#include "app/scenes/UI/MainCity/LaborUnion/MoneyTree/MoneyTreeLayer.h"

#include "app/Common/Prompts/Shortfalls.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Guild/MoneyTreeData.h"
#include "app/Data/Player/User.h"
#include "app/Data/Rules/GameTime.h"
#include "app/scenes/UI/MainCity/LaborUnion/ColorRanking.h"
#include "app/scenes/UI/MainCity/LaborUnion/MoneyTree/AccelerometerLayer.h"
#include "engine/figure/Figure.h"
#include "engine/figure/Particles.h"

namespace {

constexpr char restAnimation[] = "moneyTree-idle", shakeAnimation[] = "moneyTree-move";

const MoneyTreeData::Tree& tree() {
    return the<MoneyTreeData>().getMyMoneyTreeInfo();
}

// Shakes, lucky ones, and how long ago; empty for who hasn't shaken it today.
ColorRanking::Line shakesOf(const Json& member) {
    const Json today = member["today_tree_record"];
    if (!today["last_time"].exists()) return {"", "", ""};
    return {today["shake_times"].toText(), today["baoji"].toText(), ComFunc::getTimeAgo(today["last_time"].toInt())};
}

// The ranking, with a line for the player himself.
class MoneyTreeOrderLayer final : public ColorRanking {
public:
    MoneyTreeOrderLayer()
        : ColorRanking("CSB/MainCity/LaborUnion/MoneyTreeOrderLayer.csb",
                       "CSB/MainCity/LaborUnion/MoneyTreeOrderCell.csb", lines()) {}

private:
    static const Json& ranking() { return the<MoneyTreeData>().getMoneyOrderInfo(); }
    // Static, because it supplies an argument to the base's constructor, when this object isn't
    // built yet.
    static std::vector<Line> lines() {
        std::vector<Line> all;
        for (const Json& member : ranking()["total"].items()) {
            Line line = shakesOf(member);
            // Puts the name before the three values. line[0] is still the number of shakes here,
            // so a member who hasn't shaken gets a blank name too and his whole line is empty.
            line.insert(line.begin(), line[0].empty() ? "" : member["name"].toText());
            all.push_back(line);
        }
        return all;
    }
    void initUI() override {
        ColorRanking::initUI();
        const Line mine = shakesOf(ranking()["my"]);
        // The player's own line has no name, so its cells are myNum1 to myNum3.
        for (size_t i = 0; i < mine.size(); ++i) ui_.text("myNum" + std::to_string(i + 1), mine[i]);
    }
};

}  // namespace

void MoneyTreeLayer::initUI() {
    loadCsbFile("CSB/MainCity/LaborUnion/MoneyTreeLayer.csb");
    ui_.button("closeNode", {.picture = "IMGUI/BattleField/Mission/back.png", .sound = Click::close},
               [this] { dismiss(); });
    leavesBy(ui_.get("closeNode"));
    ui_.button("ruleNode", {.picture = "IMGUI/Common/helpIcon.png", .scale = 0.8f},
               [] { CommonRules::showDlg("moneyTree"); });
    ui_.button("orderNode", {.picture = "IMGUI/MainCityRes/LaborUnionRes/MoneyTreeRes/mMoenyBtn.png"},
               [this] { send(Req::GuildMoneyOrder); });
    tree_ = &ui_.get("treeNode").add<Figure>("Img/UiSpine/LaborUnion/LaborUnion.ExportJson");
    tree_->setScale(1.4f);
    tree_->play(restAnimation);
    tree_->onComplete = [this](const std::string& animation) {
        // Whatever has finished, the tree goes back to rest; only a finished shake sends a
        // request.
        tree_->play(restAnimation);
        if (animation == shakeAnimation)
            send(Req::GuildShakeTree, {{"shake_type", std::exchange(shakes_, {})}}, Shown{price_});
    };
    // Shaking the device costs nobody diamonds.
    detector_ = &contentNode().add<AccelerometerLayer>([this] {
        // The detector has disarmed itself before this call. A shake that leads to nothing must
        // therefore arm it again at once, while one that counts leaves that to the reply.
        if (tree().cost_coin == 0 && tree().tree_times > 0 && !tree().tree_got)
            doMoney("shake");
        else
            detector_->setCanSake(true);
    });
}

void MoneyTreeLayer::updateUI() {
    const MoneyTreeData::Tree& now = tree();
    ui_.text("coinNum", user().coin_);
    ui_.text("goldNum", user().gold_);
    ui_.text("textNum1", now.lv);
    ui_.text("textNum2", std::to_string(now.current_exp) + "/" + std::to_string(now.next_exp));
    // The bonus is stored as a fraction: 0.5 shows as +50%.
    ui_.text("textNum3", "+" + Json(now.extra_add * 100).toText() + "%");
    // Half as much again, and double: 100 gives 150 here and 200 on the next line.
    ui_.text("moneyNum1", now.will_get_gold * 3 / 2);
    ui_.text("moneyNum2", now.will_get_gold * 2);
    ui_.text("willGold", now.has_got_gold);

    // Collecting is possible until the gold has been taken, shaking only while there are shakes
    // left as well. When the shake button is hidden, the collecting one moves from 497 to 667.
    const bool canShake = !now.tree_got && now.tree_times > 0;
    ui_.show("TBestWeek", !now.tree_got);
    ui_.show("btnNode1", !now.tree_got);
    ui_.show("btnNode2", canShake);
    ui_.get("btnNode1").pos.x = canShake ? 497 : 667;
    ui_.button("btnNode1", {anniu(2), getLanText(canShake ? "UnThreeTip6" : "UnThreeTip5"), 30}, [this] { collect(); });
    ui_.button("btnNode2", {anniu(2), getLanText("UnThreeTip3"), 35}, [this] { doMoney("point"); });

    Node& holder = ui_.get("textip");
    // The tip is built anew on each update, so the old one has to go or both would overlap. When
    // the gold is still there but no shakes are left, the tip stays empty.
    holder.removeChildren();
    auto& tip = holder.add<ColorLabel>();
    const Color color = StageColor[2];
    if (now.tree_got) {
        tip.addString(getLanText("UnThreeTip4"), color, 24);
        tip.pos.y = -40;
    } else if (canShake && now.cost_coin == 0) {
        tip.addString(getLanText("UnThreeTip7"), color, 24);
    } else if (canShake) {
        tip.addString(getLanText("ChangeNameTip2"), color, 24);
        tip.addSprite("IMGUI/Common/diamond.png");
        tip.addString(std::to_string(now.cost_coin) + getLanText("UnThreeTip8"), color, 24);
    }
    tip.setCenter();
}

void MoneyTreeLayer::doMoney(std::string_view shakeType) {
    // The first check covers the animation, the second the wait for the reply. The detector
    // needn't be armed here, as the answer to the running shake does that.
    if (!shakes_.empty() || isSending(Req::GuildShakeTree)) return;
    if (tree().cost_coin > user().coin_) {
        ComFunc::jumpToCharge(*this, Lack::diamonds, [this] { updateUI(); });
        // No request goes out, so no reply would arm the detector later.
        return detector_->setCanSake(true);
    }
    shakes_ = shakeType;
    // Noted now, because the request is sent only after the animation and has to carry the price
    // that was checked here.
    price_ = tree().cost_coin;
    MusicDirector::playUIEffect("doMTree");
    tree_->play(shakeAnimation);
    for (const auto& [file, height] :
         {std::pair("Img/UiSpine/LaborUnion/m16.plist", 0), {"Img/UiSpine/LaborUnion/m17.plist", 100}}) {
        // Two showers, 200 and 300 above the tree's node. Each removes itself after 4 seconds,
        // whether or not the reply has come.
        auto& shower = contentNode().add<Particles>(file);
        shower.pos = ui_.get("treeNode").pos + Point{0, 200 + float(height)};
        shower.z = 1233;
        shower.run(seq(delay(4), removeSelf()));
    }
}

void MoneyTreeLayer::collect() {
    if (!shakes_.empty()) return;
    const auto gather = [this] { send(Req::GuildPickTreeGold); };
    // Asks first while shakes are left, because a tree whose gold has been taken can't be shaken
    // any more. With none left there is nothing to lose, and the request goes out at once.
    if (tree().tree_times <= 0) return gather();
    open<TipNode>(*this, TipNode::Params{.mytype = TipNode::typeTwo,
                                         .myContent = getLanText("UnThreeTip2", tree().tree_times),
                                         .btnTextOne = getLanText("T_cancel"),
                                         .btnTextTwo = getLanText("T_sure"),
                                         .isRevert = true,
                                         .animType = LBAnimType::SCALEOUT,
                                         .fncb = [gather](TipNode::Answer answer) {
                                             if (answer == TipNode::Answer::two) gather();
                                         }});
}

void MoneyTreeLayer::cbRequest(Request request, const Json& reply) {
    // Comes first, since the ranking changes nothing about the tree, and the code below would take
    // its reply for that of a shake.
    if (request == Req::GuildMoneyOrder) return showRanking();
    updateUI();
    const MoneyTreeData& store = the<MoneyTreeData>();
    // Collecting didn't disarm the detector, so it returns before the lines that belong to a
    // shake.
    if (request == Req::GuildPickTreeGold) return showToast(getLanText("UnThreeTip9") + store.getHaveMoneyInfo());
    if (reply["baoji"].toBool())
        QuickAlert::showDlgBombEx(store.getMonyShakeInfo());
    else
        showToast(store.getMonyShakeInfo());
    detector_->setCanSake(true);
}

void MoneyTreeLayer::cbRefused(Request) {
    // Without this a refused shake would leave the detector off. For other refused requests it
    // does no harm: arming an armed detector changes nothing.
    detector_->setCanSake(true);
}

void MoneyTreeLayer::showRanking() {
    // Hidden while the ranking is open, so it can't be asked for twice; closing the popup brings
    // the button back.
    ui_.show("orderNode", false);
    open<MoneyTreeOrderLayer>(*this).onClose = [this](Changed) { ui_.show("orderNode"); };
}
