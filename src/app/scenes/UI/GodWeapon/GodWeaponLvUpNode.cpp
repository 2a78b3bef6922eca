/*
 * Runs one try at a time through a chain of steps: strengthen checks level and stones, coverIron
 * sees to the iron, offerStone asks about the protecting extra, and doFlashQiangHua plays the
 * forging and then sends. The Shown from coverIron is passed along the chain to send. busy_ is set
 * when the forging starts and cleared by the answer or refusal. The weapon is looked up by id in
 * each step, because it may have changed or gone in between.
 */
#include "app/scenes/UI/GodWeapon/GodWeaponLvUpNode.h"

#include "app/Common/Effects/Forging.h"
#include "app/Common/Icons/ComStuffHead.h"
#include "app/Data/Leader/LeaderGodData.h"
#include "app/scenes/UI/GodWeapon/GodWeaponViews.h"
#include "rules/leader/GodWeapons.h"

using namespace GodWeaponViews;

void GodWeaponLvUpNode::initUI() {
    loadDialog("CSB/MainCity/GodWeapon/GodWeaponLvUpNode.csb");
    ui_.button("btnForge", {anniu(1), getLanText("gwdStrengthen")}, [this] { strengthen(); });
    markChanged();
}

void GodWeaponLvUpNode::updateUI() {
    const LGWeaponModule* weapon = owned(ulgwid_);
    if (!weapon) return deleteMe();
    showWeapon(ui_.part("leftNode"), *weapon);
    showCounters(ui_, 1, 4);

    ui_.show("topTip", weapon->isLvMax_);
    for (const char* part : {"rightNode", "arrow_tip", "material1", "material2"}) ui_.show(part, !weapon->isLvMax_);
    if (weapon->isLvMax_) {
        // At the top level there is no next weapon to compare, so this one moves to where the
        // arrow stood.
        ui_.get("leftNode").pos.x = ui_.get("arrow_tip").pos.x;
        return;
    }
    // Raises the level on a copy, so the preview leaves the owned weapon as it is.
    showWeapon(ui_.part("rightNode"), LGWeaponModule(*weapon).update({{"lv", weapon->lv_ + 1}}));
    showMaterials(*weapon);
}

void GodWeaponLvUpNode::showMaterials(const LGWeaponModule& weapon) {
    const auto show = [this](std::string_view holder, std::string_view item, int64_t cost) {
        ui_.put<ComStuffHead>(holder, ComFunc::getStuffInfoById(item)).showNum(cost).addLongCall();
    };
    const bool takesStones = weapon.stonenum_ > 0;
    show("material1", GodWeapons::iron, weapon.ironnum_);
    show("material2", GodWeapons::stone, weapon.stonenum_);
    ui_.show("material2", takesStones);
    // Two materials stand mirrored about the middle: with the second at x 80 the first goes to
    // -80. A single one stands at 0.
    ui_.get("material1").pos.x = takesStones ? -ui_.get("material2").pos.x : 0;
}

void GodWeaponLvUpNode::strengthen() {
    const LGWeaponModule* weapon = owned(ulgwid_);
    if (!weapon || busy_) return;
    if (weapon->isLvMax_) return showToast(getLanText("Text_GodWeaponLvUpNode2"));
    // Missing stones end the try before the iron is dealt with.
    if (LeaderGodData::getUseItemNum().stone < weapon->stonenum_)
        return showToast(getLanText("Text_GodWeaponLvUpNode7"));
    coverIron(
        *this, weapon->ironnum_, [this](Shown shown) { offerStone(shown); }, [this] { updateUI(); });
}

void GodWeaponLvUpNode::offerStone(Shown shown) {
    const LGWeaponModule* weapon = owned(ulgwid_);
    const int64_t stones = weapon ? weapon->girlstonenum_ : 0;
    // A weapon that takes none of these stones goes straight to the forging, without a question.
    if (stones <= 0) return doFlashQiangHua(Stone::kept, shown);

    TipNode::Params choice{.mytype = TipNode::typeTwo,
                           .myContent = getLanText("Text_GodWeaponLvUpNode3") + std::to_string(stones) +
                                        getLanText("Text_GodWeaponLvUpNode4"),
                           .btnTextOne = getLanText("Text_GodWeaponLvUpNode5"),
                           .btnTextTwo = getLanText("Text_GodWeaponLvUpNode6"),
                           .fncb = [this, shown](TipNode::Answer answer) {
                               // Closing the question drops the try. busy_ is not set yet, so the
                               // player can start again at once.
                               if (answer != TipNode::Answer::closed)
                                   doFlashQiangHua(answer == TipNode::Answer::two ? Stone::spent : Stone::kept, shown);
                           }};
    if (LeaderGodData::getUseItemNum().girlstone < stones) choice.btnTextTwoTipText = getLanText("GodWeaponDTip5");
    open<TipNode>(*this, std::move(choice));
}

void GodWeaponLvUpNode::doFlashQiangHua(Stone stone, Shown shown) {
    const LGWeaponModule* weapon = owned(ulgwid_);
    // The weapon is tested first, so that a missing one doesn't leave busy_ set. The exchange
    // tests and sets in one step, which stops a second forging.
    if (!weapon || std::exchange(busy_, true)) return;
    // Kept for cbRequest, which can tell the outcome only by comparing levels.
    proLv_ = weapon->lv_;
    playForging(*this, forging_, GS_SCREEN_CENTER, "gaojiduanzao", [this, stone, shown](bool) {
        // Takes the result of send, so a request that didn't go out frees the button again.
        busy_ = send(Req::GWdUpulgw, {{"ulgw_id", ulgwid_}, {"use_stone", stone == Stone::spent}}, shown);
    });
}

void GodWeaponLvUpNode::cbRequest(Request, const Json&) {
    busy_ = false;
    if (const LGWeaponModule* weapon = owned(ulgwid_)) {
        // From 7 to 8 gives 1 and the success sound. From 7 to 6 gives -1 and staying at 7 gives
        // 0: their texts differ, but both play the failure sound.
        const int gain = weapon->lv_ - proLv_;
        showToast(getLanText(gain > 0 ? "GodWeaponDTip7" : gain < 0 ? "GodWeaponDTip6" : "GodWeaponDTip8"));
        MusicDirector::playUIEffect(gain > 0 ? "qianghuaSuccess" : "qianghuaFail");
    }
    updateUI();
}

void GodWeaponLvUpNode::cbRefused(Request) {
    busy_ = false;
    updateUI();
}
