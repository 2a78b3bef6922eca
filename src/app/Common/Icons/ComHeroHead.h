#pragma once

#include "app/Common/Icons/InfoIcon.h"
#include "app/Common/Icons/StarRow.h"
#include "engine/widgets/Layout.h"

struct CardModule;
class ComProgress;
class Label;

// What a portrait shows of a hero: the player's, one of the catalogue, or another player's.
struct HeroPortrait {
    HeroPortrait() = default;  // nobody
    HeroPortrait(const CardModule&);
    HeroPortrait(const CardModule* hero) : HeroPortrait(hero ? HeroPortrait(*hero) : HeroPortrait()) {}
    static HeroPortrait of(std::string_view cid, int lv, int stage, int star);  // the tables give the rest

    std::string cid_, ucid_;
    std::string name_, newname_;
    int lv_ = 1, stage_ = 1, star_ = 1, init_star_ = 1;
    int super_skill_type_ = 2;
    std::optional<int> belong_;  // none: the country that the hero table gives
};

// A hero's square portrait in the frame of its stage, with level, stars and country. It is hidden while it has no
// hero. `onClick` hears of a tap.
//     holder.add<ComHeroHead>(hero).showName().addLongCall();
class ComHeroHead : public InfoIcon {
public:
    enum class Look {
        whole,
        isNothing,  // the picture alone
        noHero,     // one that the player lacks: a plain frame, and the stars that it is recruited with
    };

    explicit ComHeroHead(HeroPortrait hero = {}, Look look = Look::whole) : cardInfo_(std::move(hero)), look_(look) {}

    ComHeroHead& updateUI(const HeroPortrait&);  // nobody hides it, and it keeps its last hero
    void setNoHero(bool noHero) { look_ = noHero ? Look::noHero : Look::whole; }  // from the next `updateUI` on
    const HeroPortrait& cardInfo() const { return cardInfo_; }
    const std::string& getUcid() const { return cardInfo_.ucid_; }

    // Once shown, the name and the crystal of its super skill follow `updateUI`.
    ComHeroHead& showName();
    ComHeroHead& showSkProp();
    ComHeroHead& showNameAndSkPropEx();

    void setDark(bool);     // the picture
    void setDarkLee(bool);  // with frame and stars
    void showForbiden(bool);
    void showBlood(double share);  // of its health, from 0 to 1; over the name, if that is shown
    void hideStar();

private:
    void init() override;
    Owned<Node> makeTooltip() const override;
    void showStageAndCountry();
    void writeName();

    HeroPortrait cardInfo_;
    Look look_;
    Layout ui_;
    StarRow stars_;
    Label* name_ = nullptr;
    Sprite* skProp_ = nullptr;
    Sprite* forbidden_ = nullptr;
    ComProgress* blood_ = nullptr;
    Label* bloodText_ = nullptr;
};

std::string countryBadge(int64_t belong);  // its picture
std::string crystalBadge(int superSkillType);
