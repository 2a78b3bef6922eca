/*
 * Shows a hero's catalogue entry from the base card, so it works for heroes the player does not
 * own. initUI fills the texts, stars, partners and abilities in one go; the shard buttons open
 * HeroPatchLayer for the hero or a partner. A recruit there, or a second entry of this layer,
 * marks it as changed, which its opener learns on closing.
 */
#include "app/scenes/UI/HeroSys/Book/HeroBookLayer.h"

#include "app/Common/Figures/ComCardBodyNode.h"
#include "app/Common/Icons/ComHeroHead.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Dict/DICT.h"
#include "app/Data/Heroes/CardData.h"
#include "app/Openers/Heroes.h"
#include "app/scenes/UI/HeroSys/Book/HeroPatchLayer.h"
#include "app/scenes/UI/HeroSys/Skills/HeroSkillInfoNode.h"

namespace {

// The stage handed to the skill window in place of a player's own, since this is a catalogue
// entry.
constexpr int stageWithAllSkills = 10;

struct PartnerPlace {
    std::string_view label, button;
};

constexpr PartnerPlace partnerPlaces[] = {{"heroTogether", "btnGetwayTogether"},
                                          {"heroTogether2", "btnGetwayTogether2"}};

}  // namespace

void openHeroBook(Mortal& opener, std::string_view cid) {
    // An id without a base card opens nothing. Opened this way, the book offers no buttons towards
    // shards.
    if (the<DICT>().getBaseCardByCid(cid).exists()) open<HeroBookLayer>(opener, cid).hideGoToBtn();
}

const CardModule& HeroBookLayer::hero() const {
    return the<CardData>().getBaseCardByCid(cid_);
}

void HeroBookLayer::initUI() {
    loadDialog("CSB/HeroSysNew/HeroBookLayer.csb", Outside::never);
    ui_.keep<ComCardBodyNode>("heroBodyNode").updateUI(cid_);
    ui_.text("heroName", hero().name_);
    ui_.text("heroDesc2", hero().card_desc2_);
    ui_.text("heroDesc", hero().card_desc_);
    ui_.picture("skType", crystalBadge(hero().super_skill_type_));
    ui_.text("qualificationLb", getLanText("ZiZHi") + std::to_string(hero().qualification_));
    const StarRow stars = ui_.part("starNode").family<Sprite>("star", 5);
    ComFunc::showStarNoParticle(stars, hero().init_star_, false, 0);
    for (Sprite* star : stars) star->tint = {80, 80, 80};
    addShardButton("btnGetway", getLanText("getWay"), cid_);
    showPartners();
    showAbilities();
}

void HeroBookLayer::onEnter() {
    // The first entry is the opening itself; a later one means the player has been elsewhere and
    // come back.
    if (++entries_ > 1) markChanged();
}

void HeroBookLayer::hideGoToBtn() {
    ui_.show("btnGetway", false);
    for (const PartnerPlace& place : partnerPlaces) ui_.show(place.button, false);
}

void HeroBookLayer::showPartners() {
    const std::vector<std::string>& partners = hero().together_list_;
    // Runs along the line as the x of the next label. If the first is a hero whose label is 100
    // wide, the next label starts at 260 and the button stands at 180, halfway through the gap of
    // 160.
    float x = 0;
    // Partners past the second are left out, as the layout has two places.
    for (size_t i = 0; i < std::min(partners.size(), std::size(partnerPlaces)); ++i) {
        const auto& [label, button] = partnerPlaces[i];
        const bool isHero = the<DICT>().getBaseCardByCid(partners[i]).exists();
        const float gap = isHero ? 160 : 20;
        ui_.text(label, partnerName(partners[i]));
        ui_.get(label).pos.x = x;
        // The width is right only once the text has been set.
        x += ui_.get(label).size.width + gap;
        // A partner that is not a hero has no shards, so it gets the narrow gap and no button.
        if (!isHero) continue;
        ui_.get(button).pos.x = x - gap / 2;
        addShardButton(button, getLanText("getTogether"), partners[i]);
    }
}

void HeroBookLayer::showAbilities() {
    using Of = HeroSkillInfoNode::Of;
    const auto add = [this](Of of, int number, const std::string& picture, const std::string& caption) {
        const Ui place = ui_.part((of == Of::skill ? "skillNode" : "talentNode") + std::to_string(number));
        place.text("caption", caption, StageColor[5]);
        // The hero is looked up again at the click, so no card reference is kept in the lambda.
        const auto describe = [this, of, number] {
            open<HeroSkillInfoNode>(*this, hero(), of, number, stageWithAllSkills, HeroSkillInfoNode::Place::centre);
        };
        place.button("icon", {picture}, describe).setSelectSacle(1);
    };
    // Skills and talents share this count and are numbered from 1. An empty skill or talent leaves
    // its place unfilled without moving the others.
    for (int n = 1; n <= std::ssize(hero().talent_skill_); ++n) {
        if (const SkillModule* skill = hero().skill(n)) add(Of::skill, n, skillPicture(skill->skid_), skill->name_);
        if (const auto& talent = hero().talent_skill_[n - 1])
            add(Of::talent, n, talentPicture(talent->talent_id), talent->name);
    }
}

void HeroBookLayer::addShardButton(std::string_view holder, const std::string& caption, const std::string& cid) {
    ui_.button(holder, {anniu(2), caption, 32}, [this, cid] {
        open<HeroPatchLayer>(*this, cid).onClose = [this](Changed recruited) {
            // Closing without a recruit leaves the mark as it was.
            if (recruited == Changed::yes) markChanged();
        };
    });
}
