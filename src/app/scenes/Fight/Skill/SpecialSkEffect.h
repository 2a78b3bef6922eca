#pragma once

#include "app/scenes/Fight/Skill/SkillRecord.h"
#include "engine/scene/Node.h"

// A skill's own animation, on a unit or somewhere on the field. Its frame events are events of that skill, also after
// the caster's animation has ended or the caster has died. It removes itself at its end.
class SpecialSkEffect final : public Node {
public:
    struct Params {
        Weak<BaseSoldier> atker;
        SkillRecord cfgSk;
        Weak<BaseSoldier> unAtker;  // the current target of its events
        bool bNotarget = false;     // instead, each event comes once for each opponent in its cell
        double delayTime = 0.1;     // before it appears on a unit
        Callback<> onEnd;           // also when its events were dropped because the fight was over
    };

    explicit SpecialSkEffect(Params);
    ~SpecialSkEffect() override;

    // The figure that holds a skill's effects: its caster's or, for a pet's skill, the pet's.
    static std::string fileOf(const BaseSoldier& caster, const SkillRecord&);

private:
    void init() override;
    void onFrameEvent(const std::string& events);

    Params params_;
};
