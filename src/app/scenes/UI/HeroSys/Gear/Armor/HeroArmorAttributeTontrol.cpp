/*
 * Compares a tapped piece of armour with the one worn in the same position, each in a box of its
 * own. A box is built from top to bottom: each row is placed at the running height and adds to it,
 * and the background takes the final sum. The popup sets the boxes side by side and handles their
 * buttons. Wearing sends a request and closes on its answer, while the detail button hands the id
 * to the opener.
 */
#include "app/scenes/UI/HeroSys/Gear/Armor/HeroArmorAttributeTontrol.h"

#include "app/Data/Dict/DICT.h"
#include "app/Data/Gear/ArmorData.h"
#include "app/Data/Heroes/CardData.h"

namespace {

using Box = HeroArmorAttributeDetailNode;

constexpr Color headerColor{230, 200, 135}, unmetColor{240, 0, 0};

}  // namespace

// Position 5 names the stage after the given one, so a piece of stage 1 asks for hero stage 2.
// Position 6 ignores the stage and names the office level from the configuration. Other positions
// ask nothing.
std::string armorRequirement(int pos, int stage) {
    if (pos == 5) return getLanText("HeroArmorTip1") + CardModule::stageDesc(stage + 1);
    if (pos != 6) return {};
    const int office = int(the<DICT>().serverMainCfg["armor_printed_stage"].toInt());
    return getLanText("HeroArmorTip2") + ArmorData::getNameByOfficeLv(office);
}

// Call it once for a box, since the height only grows. From 100, a divider (8), a header (30) and
// two bonuses (60) reach 198; the buttons' divider and row (8 and 90) make 296.
void Box::show(const ArmorModule& piece, const CardModule& hero, Buttons buttons, Callback<Tag> onButton) {
    ui_ = Ui::load(*this, "CSB/HeroSysNew/HeroArmorAttributeDetailNode.csb");
    ui_.text("eqName", piece.name_, StageColor[piece.stage_]);
    showWearer(piece, buttons);

    const std::string requirement = armorRequirement(piece.pos_, piece.stage_);
    const bool isMet = hero.canWear(piece);
    // The requirement is listed even when the hero meets it; only the colour tells the difference.
    if (!requirement.empty()) addLine(requirement, isMet ? Color{} : unmetColor);

    const auto addBonuses = [this](std::string_view header, const std::vector<ArmorBonus>& bonuses) {
        addDivider();
        addLine(getLanText(header), headerColor);
        for (const ArmorBonus& bonus : bonuses) addLine(bonus.text);
    };
    addBonuses("attributeArmor", piece.offerNow_);
    if (const auto* suit = hero.checkArmorSuit(&piece)) addBonuses("taoZhuang", *suit);
    addButtons(buttons, isMet ? std::nullopt : std::optional(requirement), std::move(onButton));
    // This must follow the last row, when the height is complete.
    ui_.get("eqCaseBg").size.height = height_;
}

void Box::showWearer(const ArmorModule& piece, Buttons buttons) {
    // The box without a wear button is for the piece on this very hero, so it needs no wearer's
    // name.
    if (buttons == Buttons::detail) return;
    const Json wearer = the<DICT>().getBaseCardByCid(piece.used_by_)["name"];
    ui_.show("eqWhoName", !piece.used_by_.empty());
    ui_.text("eqWhoName", getLanText("eqWhoArmor", wearer.toText()), QualityColor::green);
    ui_.get("eqWhoName").setScale(0.75f);
}

void Box::addLine(const std::string& text, Color color) {
    const Ui line = Ui::load(*this, "CSB/HeroSysNew/HeroArmorAttributeLine.csb");
    line.text("line", text, color);
    // Rows go down from the origin, so y is negative, and 15 is half of the row's 30. At height
    // 100 the line sits at -115 and the next row starts from 130.
    line.root().pos.y = -height_ - 15;
    height_ += 30;
}

void Box::addDivider() {
    auto& divider = add<Sprite>("IMGUI/Common/line.png");
    divider.scaleX = 0.56f;
    divider.pos.y = -height_ - 4;
    height_ += 8;
}

void Box::addButtons(Buttons buttons, std::optional<std::string> unmet, Callback<Tag> onButton) {
    addDivider();
    ui_.get("buttons").pos.y = -height_ - 40;
    height_ += 90;
    ui_.button("btnDetail", {anniu(1), getLanText("detailArmor")}, [onButton] { onButton(infoTag); });
    if (buttons == Buttons::detail) {
        ui_.get("btnDetail").pos.x = 0;
        ui_.show("btnWear", false);
        return;
    }
    // A button that cannot wear still answers a tap, with the requirement as a toast. The other
    // look is silent because its handler plays the equipping sound itself.
    const ButtonLook look{anniu(unmet ? 6 : 2), getLanText("gwdWear"), 30, unmet ? Click::sure : Click::silent};
    ui_.button("btnWear", look, [onButton, unmet] {
        if (unmet) return showToast(*unmet);
        MusicDirector::playUIEffect("wuqizhuangbeiBtn");
        onButton(eqTag);
    });
}

void HeroArmorAttributeTontrol::initUI() {
    const ArmorModule* tapped = the<ArmorData>().getAllUserArmorsByUaid(uaid_);
    const CardModule* hero = the<CardData>().getAllUserCardsByUcid(ucid_);
    if (!tapped || !hero) return deleteMe();

    auto& boxes = contentNode().add<Node>();
    const ArmorModule* worn = hero->armorData(tapped->pos_);
    // The worn piece comes first, on the left. If it is the tapped one, or the position is empty,
    // there is a single box.
    for (const ArmorModule* piece : {worn == tapped ? nullptr : worn, tapped})
        if (piece) boxes.size.height = std::max(boxes.size.height, addBox(boxes, *piece, *hero));
    // Boxes hang down from their origin, so raising each to the tallest height lines up their
    // tops. Boxes of 296 and 326 both go to 326.
    for (Node* box : boxes.children()) box->pos.y = boxes.size.height;
    boxes.anchor = {0.5f, 0.5f};
    boxes.pos = designSize.center();
    after(0.5, [this, &boxes] { closeOnTouchOutside(boxes); });
}

float HeroArmorAttributeTontrol::addBox(Node& holder, const ArmorModule& piece, const CardModule& hero) {
    const bool isWorn = hero.getMyArmorByUaidPos(piece.uaid_, piece.pos_);
    auto& box = holder.add<Box>();
    box.name = isWorn ? "wornBox" : "tappedBox";
    // The holder's width so far is the new box's left edge: the first box is centred at 190, the
    // second at 570, and the holder ends 760 wide.
    box.pos.x = holder.size.width + Box::width / 2;
    holder.size.width += Box::width;
    box.show(piece, hero, isWorn ? Box::Buttons::detail : Box::Buttons::detailAndWear,
             [this, uaid = piece.uaid_, pos = piece.pos_](Box::Tag pressed) {
                 if (pressed == Box::eqTag) {
                     // The popup stays open here; the answer closes it with `Changed::yes`.
                     send(Req::ArmorsUsedBy, {{"ucid", ucid_}, {"user_armor_id", uaid}, {"pos", pos}});
                     return;
                 }
                 deleteMe();
                 onDetail_(uaid);
             });
    return box.height();
}
