#pragma once

#include <optional>

#include "engine/figure/Figure.h"

class PetFigure;
class TitleNode;

// A hero or leader outside battle, with its feet at the node and looking to the right. It appears once its file has
// loaded; everything may be asked of it before that.
//     holder.add<ComHeroArmature>(ucid, ComHeroArmature::Options{.bUser = true});   // with the weapon that it wears
//     holder.add<ComHeroArmature>("a01").changeWeapon("1_lgweapon");
class ComHeroArmature : public Node {
public:
    struct Options {
        bool bUser = false;  // the id is that of one of the player's heroes
        bool isload = true;  // false: it is there at once, as after `proLoad`
        Callback<> loadok;
    };
    enum class WithTitle { no, yes };

    // A card id, "12_card", or an armature id: "12", "a01".
    explicit ComHeroArmature(std::string_view id) : ComHeroArmature(id, Options{}) {}
    ComHeroArmature(std::string_view id, Options);

    // Loads the files of many figures in one go. With nothing to load, `done` never comes.
    static void proLoad(const std::vector<std::string>& ids, Owner, Callback<> done, WithTitle = WithTitle::no);
    static void proLoadNoAsync(const std::vector<std::string>& ids);
    static std::string setRealId(std::string_view id);  // the armature id: "12" of "12_card" and of "cid_12"

    Figure* getArmature() const { return armature_; }  // null while it loads
    const std::string& getId() const { return id_; }
    const std::string& getUcid() const { return ucid_; }  // empty without `bUser`

    // Each starts from the beginning, also the animation that plays. Without a name: the last one again.
    void play(std::string_view name = {});
    void idle() { play("idle"); }
    void move() { play("move"); }
    void attack() { play("attack"); }
    const std::string& playName() const { return playName_; }
    void addSetMovementEventCallFunc() { returnsToIdle_ = true; }  // it idles again after each one-off animation

    void changeWeapon(std::string_view wid);  // an empty id keeps the weapon
    void autoChangeWeapon();                  // to what the player's hero wears now

    // Nothing stands for the player's own title, or guild. The first call's place holds.
    void showTitleGuild(Point, std::optional<std::string> useTitle = {}, std::optional<std::string> guildName = {});
    void setPet(std::string_view petId);  // only leaders show one; an empty id takes it away

    // It wanders between two x of its parent, and in the city also talks and answers taps.
    void setPatrol(float minx = 400, float maxx = 1500);
    void setCityType();
    void cityHeroCall();  // as if it was tapped

private:
    void init() override;
    void onExit() override;
    void dataLoaded();
    void animationEnded();
    bool isLeader() const { return id_.starts_with('a'); }
    std::string wornWeapon() const;
    void showPet();
    void doPatrol();
    void doTalk();
    bool neighbourTalks() const;
    void say(const std::string& line);

    std::string initId_, id_, ucid_, wid_;
    Options options_;
    Figure* armature_ = nullptr;
    std::string playName_ = "idle";
    bool returnsToIdle_ = false;

    TitleNode* titleNode_ = nullptr;
    std::string myPetid_;
    Weak<PetFigure> pet_;
    Handle petDelay_;

    bool bPatrol_ = false, bCityType_ = false;
    float minx_ = 400, maxx_ = 1500;
    std::vector<std::string> talkArr_;
    Weak<Node> talkBg_;
    Handle walk_, talk_;
};
