#pragma once

#include "app/Common/Icons/InfoIcon.h"
#include "app/Common/Icons/StarRow.h"
#include "app/Data/Rules/LeaderLook.h"
#include "app/Data/Rules/StuffInfo.h"

class ColorLabel;
class Label;

// The one icon of any thing: its picture in the frame of its quality, with the marks of its kind. Every data class
// turns into the `StuffInfo` that it takes; `onClick` hears of a tap.
//     holder.add<ComStuffHead>(award).showNum().showName().addLongCall();
//     cell.reuse<ComStuffHead>().updateUI(*weapon).showLv("Lv.3");
//
// The labels are hidden until they are asked for; from then on name and count follow `updateUI`. Each `move` adds to
// the earlier ones, so a list that reuses an icon moves its labels once, when it makes it. What the icon doesn't put on
// by itself stays through `updateUI`: the dark looks, the new badge, the equipped label, the equipment star, the glow.
class ComStuffHead : public InfoIcon {
public:
    explicit ComStuffHead(StuffInfo stuff = {}) : stuffInfo_(std::move(stuff)) {}
    explicit ComStuffHead(std::string_view picture) : ComStuffHead(StuffInfo::ofPicture(picture)) {}

    ComStuffHead& updateUI(StuffInfo);
    ComStuffHead& updateUI(std::string_view picture) { return updateUI(StuffInfo::ofPicture(picture)); }
    const StuffInfo& stuffInfo() const { return stuffInfo_; }
    int64_t num() const { return num_; }

    // The name, below the icon.
    enum class Outlined { no, yes };
    ComStuffHead& showName(Point move = {}, Outlined = Outlined::no);
    ComStuffHead& showNameByType(int type);  // 1: on the icon's foot; 2: a little lower; 3: large
    ComStuffHead& setNameScale(float = 1);
    Label& getNameLabel();

    // The count, on its foot. With a cost it reads "12/10", green when there is enough.
    ComStuffHead& showNum(std::optional<int64_t> costNum = {}, Point move = {});
    ComStuffHead& showNumByType(int type) { return showNum({}, {0, type == 1 ? -7 : 0}); }
    ComStuffHead& setNumScale(float = 1);

    // Any text on its foot, such as a level. What is not given stays.
    ComStuffHead& showLv(std::optional<std::string_view> text = {}, Point move = {}, std::optional<Color> = {},
                         std::optional<Color> outline = {});
    ComStuffHead& setLvScale(float = 1);
    Label& lvLb();

    // Picture and frame, until the next `updateUI`.
    enum class Framed { no, yes };
    void changeBgPic(std::string_view picture, Framed = Framed::no);
    void changeBg(std::string_view frame, Framed = Framed::no);
    ComStuffHead& setBgVisible(bool);
    void setStuffOpacity(uint8_t ofFrame);
    Sprite& headSp() const { return *headSp_; }

    // Marks.
    void setPatchCover();
    void setMessageCover();
    void showStar();  // of a star sign's piece
    void setBabyRefineLv(int level);
    void setNewTip(bool shown);
    void setHarmLv(std::optional<int> level, std::optional<Point> onPicture = {});
    void setWeaponTip();
    void showCardStar();
    void noShowCardStar();  // for good
    void showLWeaponStar();
    void showEquipedLb(bool shown);

    // A god weapon as a shapeshift form shows it. Without a look: by the player's form, and for another's, plain.
    void showGodShaper(std::optional<GodWeaponShowInfo> = {});
    void showGodOtherShaper(const std::optional<GodWeaponShowInfo>&);

    void setDark();  // stone grey, for good
    void setDarkEx(bool dimmed);
    void setDarkLee(bool dimmed);   // the weapon's type too
    ComStuffHead& showCardAnime();  // a whole hero glows
    ComStuffHead& showMaxStar();    // and so does equipment of nine stars

    bool isScale = false;                    // it shrinks under the finger
    Callback<bool> onPressed;                // true when a finger comes down on it, false when that finger goes
    void zoomRect(Size, Point middle = {});  // a touch area in place of its square

private:
    enum class Mark { shard, token, starSign, refine, companionLv, weaponType, fresh, equipped, equipmentStar, count };

    void init() override;
    void pressChanged() override;
    Owned<Node> makeTooltip() const override;
    void setName(std::string_view);
    void writeNum(std::optional<int64_t> costNum);
    void showFrame();
    void showMarksOfKind();
    Sprite& showMark(Mark, std::string_view picture, Point);
    Sprite* mark(Mark which) const { return marks_[size_t(which)]; }

    StuffInfo stuffInfo_;
    std::string name_ = "???";
    Color nameColor_;
    int64_t num_ = 0;
    bool showsCardStars_ = true;
    float restingScale_ = 1;

    Sprite* frame_ = nullptr;
    Sprite* headSp_ = nullptr;
    // These are made when they are first needed.
    Label* nameLb_ = nullptr;
    Label* lvLb_ = nullptr;
    ColorLabel* numLb_ = nullptr;
    std::array<Sprite*, size_t(Mark::count)> marks_{};
    StarRow cardStars_;
};

namespace ComFunc {

// Adds the icons to `holder` as one row that is centred on its origin, `gap` apart.
void showItem(Node& holder, std::vector<Owned<ComStuffHead>> icons, float gap);

// The same for new icons of these things, each with its tooltip.
std::vector<ComStuffHead*> showItem(Node& holder, const std::vector<StuffInfo>&, float gap);

}  // namespace ComFunc
