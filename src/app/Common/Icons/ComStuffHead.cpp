/*
 * Draws one thing as an icon and keeps it in step with its `StuffInfo`. `updateUI` stores the
 * thing and then sets frame, name, count, picture, marks, stars and god weapon look, in an order
 * where later steps use or override earlier ones. Labels are made on first demand; until then
 * `name_`, `nameColor_` and `num_` hold what they will show. The frame and picture sprites exist
 * from `init` on, and everything that draws needs them.
 */
#include "app/Common/Icons/ComStuffHead.h"

#include "app/Common/Icons/StuffInfoTip.h"
#include "app/Common/Icons/UISpriteEx.h"
#include "app/Common/Labels/ColorLabel.h"
#include "app/Data/Player/UserData.h"
#include "app/Data/Rules/Colors.h"
#include "app/Data/Rules/DisplayTexts.h"
#include "engine/base/Services.h"
#include "engine/text/Label.h"

namespace {

// Above the marks, the stars and the glow, which all have a lower z.
constexpr int labelZ = 10;
constexpr Color enough{162, 255, 0};

Label& addLabel(Node& icon, std::string_view name, float fontSize, Point pos) {
    auto& label = icon.add<Label>("", TextStyle{.font = FONTFAMILYNAME, .size = fontSize});
    label.name = name;
    label.pos = pos;
    label.z = labelZ;
    label.visible = false;
    return label;
}

}  // namespace

void ComStuffHead::init() {
    frame_ = &add<Sprite>();
    frame_->name = "frame";
    headSp_ = &add<Sprite>();
    // Last, since `updateUI` draws into both sprites.
    updateUI(stuffInfo_);
}

ComStuffHead& ComStuffHead::updateUI(StuffInfo stuff) {
    stuffInfo_ = std::move(stuff);
    // With neither id nor name there is only a picture to show, so the icon keeps the name and
    // count that it had.
    const bool isBarePicture = stuffInfo_.myId_.empty() && stuffInfo_.name_.empty();
    // Before `setName`, which paints the label in the `nameColor_` chosen here.
    showFrame();
    setName(isBarePicture ? name_ : stuffInfo_.name_.empty() ? "???" : stuffInfo_.name_);
    if (!isBarePicture) num_ = stuffInfo_.num_;
    // Written without a cost: a "12/10" from an earlier `showNum` turns into the plain new count
    // until `showNum` is called with a cost again.
    if (!isBarePicture && numLb_) writeNum({});

    if (stuffInfo_.kind_ == StuffKind::skill)
        setPictureOr(*headSp_, stuffInfo_.picture_, "IMGUI/Stuff/Skill/1_a.png");
    else
        setPictureOr(*headSp_, stuffInfo_.picture_);
    showMarksOfKind();
    showCardStar();
    // After picture and name, because a god weapon's look replaces both.
    showGodShaper();
    return *this;
}

void ComStuffHead::showFrame() {
    const int quality = stuffInfo_.quality_;
    frame_->visible = true;
    if (stuffInfo_.isCard()) {
        frame_->setPicture(framePicture(5));
        if (!stuffInfo_.isWholeCard()) nameColor_ = StageColor[1];
    } else if (stuffInfo_.kind_ == StuffKind::skill) {
        frame_->setPicture("IMGUI/Stuff/Skill/skillCase.png");
    } else {
        // `framePicture` clamps the quality, so 0 still gets the lowest frame, while anything
        // above 6 goes without one. The colour is looked up by the unclamped quality, so the
        // tables need an entry for each quality in use.
        frame_->setPicture(framePicture(quality));
        frame_->visible = quality <= 6 && (stuffInfo_.exists() || !stuffInfo_.myId_.empty());
        nameColor_ = stuffInfo_.kind_ == StuffKind::weapon ? WeaponStageColor[quality] : StageColor[quality];
    }
}

void ComStuffHead::setName(std::string_view text) {
    // `text` may be a view of `name_` itself, as in `getNameLabel`, so it is copied before the
    // assignment. The name is kept even without a label, which picks it up when it is made.
    name_ = std::string(text);
    if (!nameLb_) return;
    nameLb_->setText(name_);
    nameLb_->setColor(nameColor_);
}

// A long name takes a second line below the first, so that neighbours in a row never meet.
Label& ComStuffHead::getNameLabel() {
    if (nameLb_) return *nameLb_;
    nameLb_ = &addLabel(*this, "nameLb", 20, {0, -75});
    nameLb_->setBox({side + 4, 50});
    nameLb_->setAlign(Align::center);
    nameLb_->setVAlign(VAlign::top);
    nameLb_->setShrinksToFit(true);
    // A quarter of the 50 point box lies above the label's position: it reaches from -62.5 down to
    // -112.5. With the text at the top, a 25 point line is centred on -75 and a second one goes
    // below it.
    nameLb_->anchor.y = 0.75;
    setName(name_);
    return *nameLb_;
}

ComStuffHead& ComStuffHead::showName(Point move, Outlined outlined) {
    Label& label = getNameLabel();
    label.visible = true;
    label.pos += move;
    // `Outlined::no` leaves an earlier outline in place.
    if (outlined == Outlined::yes) label.setOutline(Color::black, 2);
    return *this;
}

// On a fresh label the name ends up at -52 for 1, at -78 for 2, and at -82 in one and a half times
// the size for 3. Any other type gives the plain `showName`. Repeated calls add up, as `showName`
// moves the label each time.
ComStuffHead& ComStuffHead::showNameByType(int type) {
    if (type == 1) return showName({0, 23}, Outlined::yes);
    if (type == 2) return showName({0, -3});
    return type == 3 ? showName({0, -7}).setNameScale(1.5) : showName();
}

ComStuffHead& ComStuffHead::setNameScale(float scale) {
    getNameLabel().setScale(scale);
    return *this;
}

// Makes the label hidden, so that `setNumScale` can prepare it without showing a count.
void ComStuffHead::writeNum(std::optional<int64_t> costNum) {
    if (!numLb_) {
        numLb_ = &add<ColorLabel>();
        numLb_->name = "numLb";
        numLb_->pos.y = -44;
        numLb_->z = labelZ;
        numLb_->visible = false;
    }
    const auto write = [this](const std::string& text, Color color) {
        numLb_->addString(text, color, 20).setOutline(Color::black, 2);
    };
    numLb_->cleanUp();
    // The comparison uses the full numbers, not the texts from `setWan`. With 12 at hand, a cost
    // of 10 gives a green "12" and a white "/10"; a cost of 15 leaves both white.
    write(ComFunc::setWan(num_), costNum && *costNum <= num_ ? enough : Color::white);
    if (costNum) write("/" + ComFunc::setWan(*costNum), Color::white);
    numLb_->setCenter();
}

ComStuffHead& ComStuffHead::showNum(std::optional<int64_t> costNum, Point move) {
    writeNum(costNum);
    numLb_->pos += move;
    // Only the first showing changes anything for the stars: the foot is now taken, and a hero's
    // row of stars has to move to the top. `showLv` does the same.
    if (!std::exchange(numLb_->visible, true)) showCardStar();
    return *this;
}

ComStuffHead& ComStuffHead::setNumScale(float scale) {
    if (!numLb_) writeNum({});
    numLb_->setScale(scale);
    return *this;
}

// The label is made hidden and empty; `showLv` is what makes it visible.
Label& ComStuffHead::lvLb() {
    if (lvLb_) return *lvLb_;
    lvLb_ = &addLabel(*this, "lvLb", 25, {0, -41});
    lvLb_->setOutline(Color::black, 2);
    return *lvLb_;
}

ComStuffHead& ComStuffHead::showLv(std::optional<std::string_view> text, Point move, std::optional<Color> color,
                                   std::optional<Color> outline) {
    Label& label = lvLb();
    label.pos += move;
    if (text) label.setText(*text);
    if (color) label.setColor(*color);
    if (outline) label.setOutline(*outline, 2);
    if (!std::exchange(label.visible, true)) showCardStar();
    return *this;
}

ComStuffHead& ComStuffHead::setLvScale(float scale) {
    lvLb().setScale(scale);
    return *this;
}

// `stuffInfo_` is left alone, so the tooltip still describes the thing itself.
void ComStuffHead::changeBgPic(std::string_view picture, Framed framed) {
    setPictureOr(*headSp_, picture);
    setBgVisible(framed == Framed::yes);
}

void ComStuffHead::changeBg(std::string_view frame, Framed framed) {
    frame_->setPicture(frame);
    setBgVisible(framed == Framed::yes);
}

ComStuffHead& ComStuffHead::setBgVisible(bool shown) {
    frame_->visible = shown;
    return *this;
}

void ComStuffHead::setStuffOpacity(uint8_t ofFrame) {
    frame_->opacity = ofFrame;
}

void ComStuffHead::showGodShaper(std::optional<GodWeaponShowInfo> look) {
    if (stuffInfo_.kind_ != StuffKind::godWeapon) return;
    const std::string& form = the<UserData>().getUserInfo().shaper_;
    // Without a given look, id, level and the player's form decide. If that yields none, the
    // picture and name from `updateUI` stay.
    if (!look) look = ComFunc::getGodWeaponShowInfo(stuffInfo_.id_, stuffInfo_.lv_, form);
    if (look) showGodOtherShaper(look);
}

// Unlike `showGodShaper`, an empty look here means the weapon's own picture and name.
void ComStuffHead::showGodOtherShaper(const std::optional<GodWeaponShowInfo>& look) {
    if (stuffInfo_.kind_ != StuffKind::godWeapon) return;
    setPictureOr(*headSp_, look ? ImgGet::getStuffImg(look->lg_id_) : stuffInfo_.picture_);
    setName(look ? look->name_ : stuffInfo_.name_);
}

void ComStuffHead::setDark() {
    UISpriteEx::darkNode(*headSp_);
    UISpriteEx::darkNode(*frame_);
}

void ComStuffHead::setDarkEx(bool dimmed) {
    // A token mark that was never needed is null.
    for (Sprite* sprite : {headSp_, frame_, mark(Mark::token)})
        if (sprite) UISpriteEx::setDimmed(*sprite, dimmed);
}

void ComStuffHead::setDarkLee(bool dimmed) {
    setDarkEx(dimmed);
    if (Sprite* type = mark(Mark::weaponType)) UISpriteEx::setDimmed(*type, dimmed);
}

// Shares its one glow with `showMaxStar`: if both are called, the later call decides, and it also
// puts out a glow that the earlier one lit.
ComStuffHead& ComStuffHead::showCardAnime() {
    showGlow(stuffInfo_.isWholeCard(), 1.2f);
    return *this;
}

ComStuffHead& ComStuffHead::showMaxStar() {
    showGlow(stuffInfo_.star_ == 9, 1.2f);
    return *this;
}

void ComStuffHead::zoomRect(Size area, Point middle) {
    // `middle` is the centre of the area: 100 by 60 around the origin starts at (-50, -30).
    setTouchBox({middle - area.center(), area});
}

void ComStuffHead::pressChanged() {
    InfoIcon::pressChanged();
    // The scale is taken at each press, so one that the owner set in between is respected. An icon
    // at 0.8 goes to 0.72 and comes back to exactly 0.8.
    if (isScale && pressed()) restingScale_ = scaleX;
    if (isScale) setScale(pressed() ? restingScale_ * 0.9f : restingScale_);
    onPressed(pressed());
}

Owned<Node> ComStuffHead::makeTooltip() const {
    // A null tooltip makes `showTooltip` stop early, and the press can still count as a click.
    if (!stuffInfo_.exists() || stuffInfo_.name_.empty()) return nullptr;
    return make<StuffInfoTip>(stuffInfo_);
}

void ComFunc::showItem(Node& holder, std::vector<Owned<ComStuffHead>> icons, float gap) {
    const float step = ComStuffHead::side + gap;
    // With a step of 100, three icons lie at -100, 0 and 100, and two at -50 and 50. An empty list
    // adds nothing.
    float x = -step * float(std::ssize(icons) - 1) / 2;
    for (Owned<ComStuffHead>& icon : icons) holder.add(std::move(icon)).pos.x = std::exchange(x, x + step);
}

std::vector<ComStuffHead*> ComFunc::showItem(Node& holder, const std::vector<StuffInfo>& things, float gap) {
    std::vector<Owned<ComStuffHead>> icons;
    std::vector<ComStuffHead*> row;
    for (const StuffInfo& thing : things) {
        // The pointers stay good when `icons` is moved on, since only the ownership passes to
        // `holder`. They last as long as the icons do there, in the order of `things`.
        row.push_back(icons.emplace_back(make<ComStuffHead>(thing)).get());
        row.back()->addLongCall();
    }
    showItem(holder, std::move(icons), gap);
    return row;
}
