/*
 * Fills a popup with one or two detail cards: the piece worn at the position of the chosen one,
 * and the chosen one itself if it is loose. The worn card carries the star button and, beside a
 * loose piece, washing and transferring; the loose card carries selling and wearing. Most actions
 * pass to another dialog through goOnTo, while wearing is sent from this popup and its reply
 * closes it as changed. The closures of the buttons keep ids and plain values instead of
 * references to the pieces.
 */
#include "app/scenes/UI/Leader/Equipment/MainHeroEqAttributeTontrol.h"

#include "app/Data/Dict/DICT.h"
#include "app/Data/Player/User.h"
#include "app/scenes/Newbie/NewbieDialog.h"
#include "app/scenes/UI/Leader/Equipment/AttributeDialogs.h"
#include "app/scenes/UI/Leader/Equipment/MainHeroEqAUpStarNode.h"
#include "app/scenes/UI/Leader/Equipment/PieceViews.h"
#include "app/scenes/UI/Leader/Equipment/SellDialogs.h"
#include "rules/leader/LeaderEquipment.h"

using namespace LeaderEquipment;
using Advice = LWeaponModule::Advice;

namespace {

// All that there is to know of a piece. It reads the piece only while it is built.
class MainHeroEqAttributeDetailNode final : public DetailCard {
public:
    explicit MainHeroEqAttributeDetailNode(const LWeaponModule& piece)
        : DetailCard("CSB/MainCity/MainHero/MainHeroEqAttributeDetailNode.csb"), piece_(piece) {}

    Ui starRow;  // none before stars are open

private:
    void initUI() override {
        setHeader(piece_.name_, piece_.stage_, piece_.require_lv_);
        ui_.text("firstText", piece_.firsttext_, StageColor[piece_.firststage_]);
        // Below that level starRow stays unset, and addWornCard takes this as the sign to add no
        // star button.
        if (user().lv_ >= starsOpenAt) addStars();
        addSecondaryAttributes();
        // An empty title stands for a piece without a suit.
        if (!piece_.group_attrtexttitle_._text.empty()) addSuit();
    }

    void addStars() {
        // The line with the gain needs at least one star, but the row of stars is drawn for none
        // as well.
        if (piece_.star_ > 0)
            ui_.text("starAdd",
                     getLanText("gwdUpStarAdd", PieceViews::starGainOf(piece_, piece_.firstnum_), piece_.star_,
                                the<DICT>().getUpStarAdd(piece_.star_)),
                     StageColor[piece_.firststage_]);
        addLine();
        starRow = Ui::load(addRow(54), "CSB/MainCity/MainHero/CardStars.csb");
        PieceViews::showStars(starRow, piece_.star_);
    }

    void addSecondaryAttributes() {
        if (piece_.second_attr_.empty()) return;
        addGroup([this] {
            for (const auto& slot : piece_.second_attr_) {
                // Empty slots are passed over without a blank line, unlike in
                // PieceViews::showColumnRows, where each slot keeps its row.
                if (!slot) continue;
                const std::string gain = formatText("   +%d", PieceViews::starGainOf(piece_, slot->_num));
                addText(slot->_text + (piece_.star_ > 0 ? gain : ""), StageColor[slot->_stage]);
            }
        });
    }

    void addSuit() {
        const auto colorOf = [](const auto& line) {
            return line._activate ? Color{255, 255, 0} : Color{150, 150, 150};
        };
        addGroup([&] {
            addText(piece_.group_attrtexttitle_._text, colorOf(piece_.group_attrtexttitle_));
            Ui pair;
            // Two members share a row: an even index loads a new row and fills its first half, an
            // odd one fills the second. Three members thus take two rows, with the last half left
            // as the layout has it. The index may rise only after the test for a new row.
            for (size_t index = 0; const auto& member : piece_.group_attrtext_) {
                if (index % 2 == 0) pair = Ui::load(addRow(26), "CSB/MainCity/MainHero/CardSuitPair.csb");
                pair.text(index++ % 2 == 0 ? "firstMember" : "secondMember", member._text, colorOf(member));
            }
        });
        addGroup([&] {
            for (const auto& bonus : piece_.group_attrnum_) addText(bonus._text, colorOf(bonus));
        });
    }

    // Held by reference, so the piece must outlive the building of the card.
    const LWeaponModule& piece_;
};

// The key of the toast that says why it gains no star; empty when it can.
std::string_view starHindrance(const LWeaponModule& piece) {
    // Asked first, so a piece that can't take stars gets this answer whatever its star is.
    if (!takesStars(piece.require_lv_, piece.stage_)) return "gwdUpStarTips2";
    return piece.star_ >= topStar ? "gwdUpStarTips1" : "";
}

}  // namespace

void MainHeroEqAttributeTontrol::initUI() {
    const LWeaponModule* piece = PieceViews::leader().getOneLWeapon(id_);
    if (!piece) return deleteMe();
    // With nothing worn at that position, the loose card stands alone.
    if (const LWeaponModule* worn = PieceViews::leader().getEqTeamWithPos(piece->pos_)) {
        DetailCard& card = addWornCard(*worn);
        // Compares addresses: the chosen piece counts as worn when both lookups give the same
        // object. Then one card is enough, and it gets neither selling nor wearing.
        if (worn == piece) return;
        addEqChangeAndWashBtn(card, *worn, *piece);
    }
    addEqAndSellBtn(addCard<MainHeroEqAttributeDetailNode>(*piece), *piece);
}

// Returns the card so that initUI can add the buttons that compare it with a loose piece.
DetailCard& MainHeroEqAttributeTontrol::addWornCard(const LWeaponModule& worn) {
    auto& card = addCard<MainHeroEqAttributeDetailNode>(worn);
    card.setWhoEq(true);
    if (!card.starRow) return card;

    // An empty key means that forging can open. Otherwise the button gets another picture but
    // still answers a tap, with the toast of that key. The view points to a string literal, so the
    // closure may keep it after this method returns.
    const std::string_view hindrance = starHindrance(worn);
    StandardButton& button = card.starRow.button(
        "btnUpStar",
        {.picture = anniu(hindrance.empty() ? 5 : 6),
         .text = getLanText(worn.star_ >= topStar ? "gwdUpStarMax" : "gwdUpStar"),
         .size = 34,
         .scale = 0.62f},
        [this, hindrance, wornId = worn.ulweapon_] {
            hindrance.empty() ? goOnTo<MainHeroEqAUpStarNode>(wornId) : showToast(getLanText(hindrance));
        });
    // Second step of the guide that MainHeroEquipNode::startStarGuide begins on the slot; both use
    // the name "40_upstar".
    NewbieDialog::showOpenNewbieDelay(*this, 0.2, [this, &button] {
        NewbieDialog::showOpenNewbie(*this, {.serverStep = "40_upstar",
                                             .myStep = 2,
                                             .touchNode = button,
                                             .text = getLanText("upStarNewbie2"),
                                             .myEnd = true});
    });
    return card;
}

void MainHeroEqAttributeTontrol::addEqAndSellBtn(DetailCard& card, const LWeaponModule& piece) {
    // The star is judged now and only the answer is kept. From stonesReturnFrom on, the dialog
    // that also lists the returned stones opens.
    const auto sell = [this, returnsStones = piece.star_ >= stonesReturnFrom] {
        returnsStones ? goOnTo<MainHeroEqAUSSellNode>(id_) : goOnTo<MainHeroEqSellOneNode>(id_);
    };
    const auto wear = [this, needed = piece.require_lv_] {
        MusicDirector::playUIEffect("wuqizhuangbeiBtn");
        // Stops before anything is sent: a piece that needs level 30 gives the toast at 29 and is
        // put on at 30.
        if (needed > user().lv_) return showToast(getLanText("Text_MHEqAttributeDetailNode3"));
        PieceViews::wear(*this, id_);
    };
    card.addLine();
    // Wearing must stay last in this list, because the guide below points at buttons.back().
    const auto buttons = card.addButtons({{"btnSell", {anniu(3), getLanText("gwdFenjie")}, sell},
                                          {"btnWear",
                                           {.picture = anniu(1), .text = getLanText("gwdWear"), .sound = Click::silent},
                                           wear,
                                           piece.nowearstate_ == Advice::wear}});
    NewbieDialog::showNewbieDelay(*this, 0.1, [this, button = buttons.back()] {
        NewbieDialog::showNewbieT(*this, {4, 5, *button});
    });
}

// Both actions depend on the stages of the two pieces, and each is tested on its own, so there may
// be two buttons, one or none. With none, a line of text takes their place. They sit on the worn
// card, though the loose piece supplies the advice.
void MainHeroEqAttributeTontrol::addEqChangeAndWashBtn(DetailCard& card, const LWeaponModule& worn,
                                                       const LWeaponModule& loose) {
    std::vector<DetailCard::Button> buttons;
    if (mayWash(worn.stage_, loose.stage_)) buttons.push_back(washButton(worn, loose));
    if (mayTransfer(worn.stage_, loose.stage_))
        buttons.push_back({"btnTransfer",
                           {.picture = anniu(4), .text = getLanText("moveAttr"), .outline = Color{47, 133, 0}},
                           [this, wornId = worn.ulweapon_] { goOnTo<MainHeroEqAttributeChangeNode>(wornId, id_); },
                           loose.nowearstate_ == Advice::transfer});
    card.addLine();
    if (buttons.empty())
        card.addText(getLanText("Text_MHEqAttributeDetailNode7"), {220, 199, 155}, 20).setAlign(Align::center);
    else
        card.addButtons(std::move(buttons));
}

DetailCard::Button MainHeroEqAttributeTontrol::washButton(const LWeaponModule& worn, const LWeaponModule& loose) {
    // Below the level from the server's settings the button stays visible but only names that
    // level: if it opens at 40, a player at 39 gets the toast and one at 40 the dialog.
    if (const int64_t opensAt = washOpensAt(the<DICT>().serverMainCfg); user().lv_ < opensAt)
        return {"btnWash", {.picture = anniu(6), .text = getLanText("washAttr"), .sound = Click::silent}, [opensAt] {
                    showToast(getLanText("HeroLv") + std::to_string(opensAt) + getLanText("TLvOpen"));
                }};
    return {"btnWash",
            {anniu(2), getLanText("washAttr")},
            [this, wornId = worn.ulweapon_] { goOnTo<MainHeroEqAttributeWashNode>(wornId, id_); },
            loose.nowearstate_ == Advice::wash};
}
