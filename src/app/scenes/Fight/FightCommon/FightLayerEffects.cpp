/*
 * Draws what lies over or around a battle: word tips, the KO sign, the shaking ground, the
 * darkened field and the close-up on a caster. Tips and lights are children of the fight node, and
 * weak members such as koAnim_, mieBg_ and lowHpAnim_ tell whether one is still up. The zoom works
 * on the layer's own pos, anchor and scale, which rest at zero, zero and one; stopMieScale brings
 * them back there when a zoom is cut short. The last few methods hand values on to the HUD if
 * there is one.
 */
#include "CommDef.h"
#include "app/Common/Figures/ArmatureFile.h"
#include "app/Common/Figures/ComArmature.h"
#include "app/scenes/Fight/FightCommon/FightDirector.h"
#include "app/scenes/Fight/FightCommon/FightHud.h"
#include "app/scenes/Fight/FightCommon/FightLayer.h"
#include "app/scenes/Fight/Soldier/BaseSoldier.h"
#include "engine/draw/ColorLayer.h"
#include "engine/draw/Sprite.h"

namespace {

// In the fight node.
constexpr int groundTipZ = 1, passLightZ = 1000, lowHpZ = 10000, tipZ = 12222;

constexpr Color darkColor{100, 100, 100};
constexpr double koTime = 1.56;
constexpr float zoom = 1.4f, casterHeight = 240;  // grown by his flash
constexpr float hudRow = 60;                      // at the window's top

// Words over the whole battle. They stand still with the field, but keep their place and size while it zooms.
class FightTip final : public ComArmature {
public:
    explicit FightTip(const FightLayer& field) : ComArmature(ArmatureFile::common("FB001")), field_(field) {}

private:
    // Undoes the field's transform: the screen centre is turned into field coordinates, and the
    // scale is the inverse of the field's. At a zoom of 1.4 the tip is drawn at about 0.71, so it
    // looks the same size as before.
    void catchUp() override {
        pos = field_.toParent().inverse()(GS_SCREEN_CENTER);
        setScale(1 / field_.scaleX);
    }

    const FightLayer& field_;
};

FightTip& addTip(const FightLayer& field, int zOrder, Callback<> done) {
    auto& tip = field.fightNode().add<FightTip>(field);
    tip.z = zOrder;
    // The tip goes before done runs, so done can put up the next one without the two overlapping.
    tip.addCallback([&tip, done] {
        tip.remove();
        done();
    });
    return tip;
}

}  // namespace

// Each slot holds one tip: a new one replaces whatever the weak reference still points to. The
// ground tip and the fight tip have separate slots, so they can be up together.
void FightLayer::playTip(Weak<Node>& shown, int zOrder, std::string_view animation, Callback<> done) {
    if (shown) shown->remove();
    FightTip& tip = addTip(*this, zOrder, std::move(done));
    tip.playAnim(animation);
    shown = tip;
}

void FightLayer::playFightTip(std::string_view animation, Callback<> done) {
    playTip(fightTip_, tipZ, animation, std::move(done));
}

void FightLayer::playDiTuTip(std::string_view animation, Callback<> done) {
    playTip(dituTip_, groundTipZ, animation, std::move(done));
}

// While a KO sign is up, a second call returns at once and its done is dropped, so an ending can't
// be started twice by it.
void FightLayer::playKOAnim(Callback<> done) {
    if (koAnim_) return;
    if (fightTip_) fightTip_->remove();
    FightTip& ko = addTip(*this, tipZ, std::move(done));
    ko.playAnim("KO", koTime);
    koAnim_ = ko;
}

void FightLayer::showEarthQuake() {
    if (!bg_) return;
    // Offsets from the centre, not from the last position, so the shakes don't add up to a drift.
    // Eight moves of 0.03 seconds make 0.24 seconds in all.
    constexpr Point offsets[]{{10, 10}, {4, -10}, {-12, 8}, {10, -8}, {-12, 8}, {2, -14}, {-4, 6}, {0, 0}};
    std::vector<Action> moves;
    for (const Point offset : offsets) moves.push_back(moveTo(0.03, GS_SCREEN_CENTER + offset));
    // The leading colons pick the free action; the member function place would hide it.
    moves.push_back(::place(GS_SCREEN_CENTER));
    bg_->stopAllActions();
    bg_->run(seq(std::move(moves)));
}

// With dark set, lit alone keeps its own colour, and a null lit dims everyone. With dark off,
// units return to their default colours, not to plain white.
void FightLayer::showOrHideDark(bool dark, BaseSoldier* lit) {
    const FightDirector& director = the<FightDirector>();
    for (const Soldiers& units : {director.getAllSoldierArr(), director.getHinderArr()})
        for (BaseSoldier* unit : units) unit->tint = dark && unit != lit ? darkColor : unit->getDefaultColor();
    if (bg_) bg_->tint = dark ? darkColor : Color::white;
}

void FightLayer::showMieScale(const Node& caster) {
    // An older zoom has to end first, or its closing call would reset pos and anchor in the middle
    // of this one.
    mieScaleAction_.stop();
    // Around the caster, or a point above him where the HUD would hide his head; but the field still fills the window.
    const float top = designSize.height + std::min(0.f, SCALEOFFSET());
    // Scaling about a centre c moves height y to c + zoom * (y - c); this solves that for c. To
    // bring 100 to 90 at 1.4 it gives (140 - 90) / 0.4 = 125, and 125 + 1.4 * (100 - 125) is 90
    // again.
    const auto centreThatBrings = [](float y, float to) { return (zoom * y - to) / (zoom - 1); };
    // A higher centre pushes the picture down. This is the one at which the field's upper edge
    // just meets the window's top.
    const float highest = centreThatBrings(designSize.height, top);
    const float wanted = centreThatBrings(caster.pos.y + casterHeight, top - hudRow);
    pos = {caster.pos.x, std::max(caster.pos.y, std::min(wanted, highest))};
    // The anchor is the same point as pos, as a share of the size, so the field doesn't jump
    // before it grows. For the same reason both can be cleared once the scale is back at 1.
    anchor = {pos.x / size.width, pos.y / size.height};
    mieScaleAction_ = run(seq(scaleTo(0.2, zoom), delay(0.6), scaleTo(0.2, 1), call([this] { pos = anchor = {}; })));
}

void FightLayer::showSkillPassLight(const BaseSoldier& caster) {
    if (mieBg_) return;
    auto& light = fightNode_->add<ColorLayer>(Color{0, 0, 100, 0});
    light.z = passLightZ;
    light.passesOpacity = true;
    mieBg_ = light;

    auto& picture = light.add<Sprite>(caster.isArmy() ? "Img/Fight/effect/mieBgA.jpg" : "Img/Fight/effect/mieBgE.jpg");
    picture.pos = GS_SCREEN_CENTER;
    picture.setScale(3);
    auto& streaks = light.add<Figure>(ArmatureFile::common("flashlight"));
    streaks.pos = GS_SCREEN_CENTER - Point{0, 200};
    streaks.setScale(2);
    streaks.play("lighteffect");
    // Starts from an alpha of 0, which the children share through passesOpacity. The streaks are
    // switched off before the fade out, and after 1.1 seconds the light removes itself, which lets
    // the next caster have one.
    light.run(seq(fadeIn(0.3), delay(0.5), call([&streaks] { streaks.visible = false; }), fadeOut(0.3), removeSelf()));
}

void FightLayer::stopMieScale() {
    // A stopped zoom never reaches its closing call, so the resting place and scale are restored
    // by hand.
    mieScaleAction_.stop();
    pos = anchor = {};
    setScale(1);
    if (mieBg_) mieBg_->remove();
    FightDirector::resumeNode(*this);
}

void FightLayer::showLowHPAnim(bool shown) {
    if (shown == bool(lowHpAnim_)) return;
    if (!shown) return lowHpAnim_->remove();
    auto& warning = fightNode_->add<Figure>(ArmatureFile::common("extra"));
    warning.pos = {GS_SCREEN_CENTER.x, 180};
    warning.z = lowHpZ;
    warning.play("lowHP");
    lowHpAnim_ = warning;
}

void FightLayer::hideHinder() {
    for (BaseSoldier* obstacle : the<FightDirector>().getHinderArr()) obstacle->visible = false;
}

void FightLayer::setLeaderHp(double share) {
    if (fightInfoUI) fightInfoUI->setLeaderHp(share);
}

void FightLayer::setBossHp(double share) {
    if (fightInfoUI) fightInfoUI->setBossHp(share);
}

void FightLayer::setAngerProgress(double share) {
    if (fightUIBoard) fightUIBoard->setAngerProgress(share);
}

void FightLayer::setBtnCanTouch(bool can) {
    if (fightUIBoard) fightUIBoard->setBtnCanTouch(can);
}
