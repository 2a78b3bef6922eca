/*
 * Fills one dialog layout with either a skill or a talent, and supplies the picture and partner
 * texts that the skills tab uses too. The dialog works on its own copy of the hero, so later
 * changes to the stores don't reach it while it is open.
 */
#include "app/scenes/UI/HeroSys/Skills/HeroSkillInfoNode.h"

#include "app/Common/Icons/ComStuffHead.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Dict/DICT.h"
#include "app/Data/Heroes/CardData.h"
#include "engine/base/Files.h"

namespace {

constexpr int jointSkill = 4;

std::string orStandIn(std::string file) {
    return the<Files>().exists(file) ? file : "IMGUI/Stuff/Talent/1_a.png";
}

}  // namespace

std::string skillPicture(std::string_view skid) {
    return orStandIn(formatText("IMGUI/Stuff/Skill/%s.png", skid));
}

std::string talentPicture(std::string_view talentId) {
    return orStandIn(formatText("IMGUI/Stuff/Talent/%s.png", talentId));
}

// An entry without a name in the dictionary is shown as it stands.
std::string partnerName(std::string_view entry) {
    return the<DICT>().getBaseCardByCid(entry)["name"].toText(entry);
}

// Partners A and B give A, beforeOr, the word for "or", then B. A single partner stands alone, and
// an empty list gives an empty text.
std::string partnersText(const CardModule& hero, std::string_view beforeOr) {
    std::string text;
    for (size_t i = 0; i < hero.together_list_.size(); ++i) {
        if (i == 1) text.append(beforeOr).append(getLanText("OrText"));
        text += partnerName(hero.together_list_[i]);
    }
    return text;
}

void HeroSkillInfoNode::initUI() {
    loadDialog("CSB/HeroSys/HeroSkillInfoNode.csb", Outside::tap);
    if (place_ == Place::centre) ui_.root().pos.x = designSize.width / 2;
    if (of_ == Of::skill)
        showSkill(*hero_.skill(number_));
    else
        showTalent(*hero_.talent_skill_[number_ - 1]);
}

void HeroSkillInfoNode::showSkill(const SkillModule& skill) {
    ui_.keep<ComStuffHead>("Node_3", skill);
    ui_.text("eTitle", skill.name_);
    // The lock depends on the stage handed to the constructor, not on the stage in the copied
    // hero.
    const bool locked = stage_ < CardData::getSkillUnlockStage(number_);
    ui_.text("eNum", locked ? getLanText("Text_HeroInfoNode2") : std::to_string(skill.lv_));
    ui_.picture("skillType", formatText("IMGUI/HeroSys/Skill/skillType%d.png", number_));

    // Stacks the paragraphs downwards, 15 apart. The text is set before its height is read, and an
    // empty one takes no room: heights of 40, none and 20 put them at 0, -55 and -55.
    float top = 0;
    for (int i = 1; const std::string& text : {skill.rDesc1_, skill.rDesc2_, skill.rDesc3_}) {
        auto& paragraph = ui_.get<Label>("desc" + std::to_string(i++));
        paragraph.setText(text);
        paragraph.pos.y = top;
        if (!text.empty()) top -= paragraph.size.height + 15;
    }
    if (number_ == jointSkill) ui_.text("partners", getLanText("doubleCanPower", partnersText(hero_)));
}

void HeroSkillInfoNode::showTalent(const Talent& talent) {
    ui_.picture("eContentTitle", "IMGUI/HeroSys/Skill/talentInfoLb.png");
    ui_.show("hideNode", false);
    // The background is added first so that the picture lies on top of it.
    ui_.get("Node_3").add<Sprite>("IMGUI/Stuff/Talent/talentSkBg.png");
    ui_.get("Node_3").add<Sprite>(talentPicture(talent.talent_id));
    ui_.text("eTitle", talent.name);
    ui_.text("desc1", talent.desc);
}
