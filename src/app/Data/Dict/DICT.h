/*
 * Gives access to the configuration tables, by row through the accessors and whole through public
 * members. Binding builds a new object, whose member initialisers each ask a copy of the registry
 * for one table, and assigns it over the old one, so all tables change together. The accessors
 * don't report a missing row; code that can't do without one has to check, as the companions do
 * with needRow(). Several members have names unlike those of their tables, so the string in the
 * initialiser tells what is really read.
 */
#pragma once

#include <optional>
#include <string>

#include "app/Data/Dict/ConfigFunc.h"

// The configuration tables as the game reads them: `the<DICT>().getBaseCardByCid("12_card")["name"]`. It is empty until
// the login binds it, once every table is registered. A table that is missing reads as empty, and an unknown id as
// nothing. The session owns it.
class DICT {
    // It is a copy, so a table that is set in the session's ConfigFunc after bind() isn't seen
    // here until the next bind().
    ConfigFunc registry_;  // first, since the tables below are taken from it

public:
    // Runs the same initialisers as the binding constructor, but over an empty registry, so each
    // table starts as an empty object.
    DICT() = default;
    // Takes the tables as the registry has them now.
    void bind(const ConfigFunc& registry) { *this = DICT(registry); }

    // Whole tables and their rows.
    Json getAllBaseCard() const { return serverBaseCardDict; }
    Json getBaseCardByCid(std::string_view id) const { return serverBaseCardDict[id]; }
    Json getAllBaseEquip() const { return serverbaseEquipDict; }
    // Equipment ids are those of "weaponconfig"; armour has a table of its own.
    Json getBaseEquipByEid(std::string_view id) const { return serverbaseEquipDict[id]; }
    Json getAllBaseArmor() const { return serverbaseArmorDict; }
    Json getBaseArmorByAid(std::string_view id) const { return serverbaseArmorDict[id]; }
    Json getAllBaseItem() const { return serverBaseItemDict; }
    Json getBaseItemByItemId(std::string_view id) const { return serverBaseItemDict[id]; }
    Json getAllBaseFashion() const { return serverBaseFashionDict; }
    // Finds nothing for any id as long as the dictionary is the empty object that it starts as.
    Json getBaseFashionById(std::string_view id) const { return serverBaseFashionDict[id]; }
    Json getAllBaseTemple() const { return serverBaseTempleDict; }
    Json getBaseTempleById(std::string_view id) const { return serverBaseTempleDict[id]; }
    // The same lookup as getBaseTempleById(): both read "godconfig".
    Json getBaseGodCfgById(std::string_view id) const { return serverBaseTempleDict[id]; }
    Json getAllBaseTempleItem() const { return serverBaseTempleItemDict; }
    // These rows come from "gostitem", not from "godconfig", which holds the temples themselves.
    Json getBaseTempleItemById(std::string_view id) const { return serverBaseTempleItemDict[id]; }
    Json getAllBaseLeader() const { return serverLeaderCfg; }
    Json getBaseLeaderCfgById(std::string_view id) const { return serverLeaderCfg[id]; }
    Json getAllBaseLgWeapon() const { return serverLgWeaponCfg; }
    // Reads "lgweaponconfig". getBaseLweaponById() has nearly the same name but reads
    // "lweaponidconfig", so an id must go to the accessor of its own table.
    Json getBaseLgWeaponCfgById(std::string_view id) const { return serverLgWeaponCfg[id]; }
    Json getAllBaseSuitCfg() const { return serverBaseSuitCfg; }
    Json getBaseSuitCfgById(std::string_view id) const { return serverBaseSuitCfg[id]; }
    Json getAllBaseLweapon() const { return serverBaseLweapon; }
    Json getBaseLweaponById(std::string_view id) const { return serverBaseLweapon[id]; }
    Json getAllBaseWeaponBaby() const { return serverBaseWeaponBaby; }
    // The rows are those of "treasureconfig".
    Json getBaseWeaponBabyById(std::string_view id) const { return serverBaseWeaponBaby[id]; }
    Json getAllBaseStarFaceHeroRelation() const { return serverBaseStarFaceHeroRelation; }
    // Three tables lie close together here: the relations are in "starfaceconfig", the heroes in
    // "starconfig" and the faces in "facesconfig".
    Json getBaseStarFaceHeroRelationById(std::string_view id) const { return serverBaseStarFaceHeroRelation[id]; }
    Json getAllBaseStarFaceHero() const { return serverBaseStarFaceHero; }
    Json getBaseStarFaceHeroById(std::string_view id) const { return serverBaseStarFaceHero[id]; }
    Json getAllBaseStarFace() const { return serverBaseStarFace; }
    Json getBaseStarFaceById(std::string_view id) const { return serverBaseStarFace[id]; }
    Json getAllBaseSkillCfg() const { return serverSkillCfg; }
    Json getBaseSkillCfgById(std::string_view id) const { return serverSkillCfg[id]; }
    Json getAllBaseHarem() const { return serverHaremCfg; }
    // HaremModule is built from this row and passes it through needRow() first.
    Json getBaseHaremById(std::string_view id) const { return serverHaremCfg[id]; }
    Json getAllBaseHaremPet() const { return serverHaremPetCfg; }
    // The id comes from the "pet" field of a companion's row. HaremPetModule takes the row as it
    // is, without needRow().
    Json getBaseHaremPetById(std::string_view id) const { return serverHaremPetCfg[id]; }
    Json getAllBaseHaremItem() const { return haremItemCfg; }
    // HaremItemModule requires this row, as a companion requires its own.
    Json getBaseHaremItemById(std::string_view id) const { return haremItemCfg[id]; }

    // What battles are made of.
    Json getMonsterCfgById(std::string_view id) const { return serverMonCfg[id]; }
    // Monsters are spread over several tables, and each accessor searches just one of them, so the
    // caller has to know which kind of id it holds.
    Json getLoongMonsterCfgById(std::string_view id) const { return serverLoongMonCfg[id]; }
    Json getMonmonSterCfgById(std::string_view id) const { return serverMonmonSterCfg[id]; }
    Json getDungeonStepCfgById(std::string_view id) const { return serverStepMonCfg[id]; }
    Json getBaseBarrierById(std::string_view id) const { return serverBaseBarrierCfg[id]; }
    Json getBasePitfallById(std::string_view id) const { return serverPitfallCfg[id]; }
    // Separate from "skillconfig", which getBaseSkillCfgById() reads.
    Json getTempleSkCfgById(std::string_view id) const { return serverTempleSkillCfg[id]; }
    // Not the rows of "roomsconfig", which are reached through serverRoomCfg.
    Json getSepcialRoomsCfgById(std::string_view id) const { return sepcialRoomsConfig[id]; }

    // The cap of star stamina at a player level; without one, at the player's own.
    int64_t getMaxStarStamina(std::optional<int> level = {}) const;
    // A hero's level for all the experience it has gathered.
    int getCardLvByExp(int64_t exp, std::string_view levelType) const;
    // What a star makes of the stats of a piece of leader equipment, in percent.
    int64_t getUpStarAdd(int star) const;
    // The cost of raising such a piece to `star`; nothing when it can't get there.
    Json getUpStarCost(int star, int requiredLevel) const;
    // "ATK" for "attack_add".
    static std::string getTypeText(std::string_view bonusKey);

    // The tables, each with the name it has in the registry and in content/tables/.
    Json serverBaseCardDict = table("cardconfig");
    // The names are matched exactly, and registration strips underscores, so a name written with
    // one here would never be found.
    Json serverBaseItemDict = table("itemconfig");
    Json serverbaseEquipDict = table("weaponconfig");
    Json serverBaseTempleDict = table("godconfig");
    Json serverBaseTempleItemDict = table("gostitem");
    // Filled from "godstar", like serverGodStarConfig further down.
    Json serverBaseTempleStarUpData = table("godstar");
    Json serverBaseCasernEvolution = table("casernevolution");
    Json serverBaseStarFace = table("facesconfig");
    Json serverBaseStarFaceHero = table("starconfig");
    Json serverBaseStarFaceHeroRelation = table("starfaceconfig");
    Json serverbaseArmorDict = table("armorconfig");
    Json serverArmorBonusCfg = table("armorbonusconfig");
    Json serverArmorSuitCfg = table("armorsuitconfig");
    Json serverArmorLvCfg = table("armorlvconfig");
    // The tables about treasures go by unlike names: besides this one there are
    // serverBaseSurereRefineLv, serverTreasureKarmaCfg and serverTreasureExpCfg.
    Json serverBaseWeaponBaby = table("treasureconfig");
    Json serverBaseWeaponRefineLv = table("weaponrefinelv");
    Json serverBaseWeaponUpLvCostGold = table("weaponlvupcostgoldconfig");
    Json serverBaseSurereRefineLv = table("treasurerefinelv");
    Json serverCardGodAwardCfg = table("cardgodawardconfig");
    Json serverCardGodCfg = table("cardgodconfig");
    Json serverTotalStengthAwardCfg = table("totalstrengthawardconfig");
    Json serverBaseDecorationCost = table("decorationscost");
    Json serverBaseDecorationOffer = table("decorationsoffer");
    Json serverBaseLweapon = table("lweaponidconfig");
    Json serverBaseSuitCfg = table("suitconfig");
    Json serverRoomCfg = table("roomsconfig");
    Json serverLgWeaponCfg = table("lgweaponconfig");
    Json serverLgWAddCfg = table("lgwrefineoffer");
    Json lgwLvCfg = table("lgwlvconfig");
    Json serverLoongMonCfg = table("loongmonsterconfig");
    Json serverMonCfg = table("dungeonmonsterconfig");
    Json serverStepMonCfg = table("dungeonstepmonsterconfig");
    Json serverBaseBarrierCfg = table("barrierconfig");
    Json serverPitfallCfg = table("pitfallconfig");
    Json serverLeaderCfg = table("leaderconfig");
    Json serverProfessionCfg = table("professionconfig");
    // getMaxStarStamina() takes the cap from here, through Regrowth.
    Json serverMainCfg = table("mainconfig");
    // bindTables() derives the highest VIP level from the number of rows, so an additional row of
    // any other kind would raise it by one.
    Json serverVipCfg = table("vipconfig");
    Json serverBuyTimesCfg = table("buytimesconfig");
    Json serverCardStageCfg = table("cardstageconfig");
    Json serverSkillCfg = table("skillconfig");
    Json serverTempleSkillCfg = table("templeskillconfig");
    // Keyed by level type, then by level as text. Each row's "exp" is the total needed for that
    // level, and the levels must follow each other from "1" without a gap, because
    // getCardLvByExp() stops at the first one missing.
    Json serverCardLvTypeCfg = table("cardlvtypeconfig");
    Json serverCardKarmaCfg = table("cardkarmaconfig");
    Json serverTreasureKarmaCfg = table("treasurekarmaconfig");
    Json serverWeaponKarmaCfg = table("weaponkarmaconfig");
    Json serverDungeonWorldCfg = table("dungeonworldconfig");
    Json serverNormalDungeonOffer = table("normaldungeonoffer");
    Json serverBuyGoldCfg = table("buygoldconfig");
    Json serverguidHelpConfig = table("guidehelpconfig");
    Json serverGodStarConfig = table("godstar");
    Json serverVipDescCfg = table("vipdescconfig");
    // The spelling is part of the key. Changing it here alone would leave the table empty, with no
    // error.
    Json sepcialDungeonWorldConfig = table("sepcialdungeonworldconfig");
    Json sepcialRoomsConfig = table("sepcialroomsconfig");
    Json giftsConfig = table("giftsconfig");
    Json serverCardStrengthFactorCfg = table("cardstrengthxishuconfig");
    Json serverTreasureExpCfg = table("treasureexplv");
    Json serverCardLvGoldCfg = table("cardlvgoldconfig");
    Json serverTitleCfg = table("titleconfig");
    Json serverGetWayCfg = table("getwayconfig");
    Json serverDecorationsHoleCfg = table("decorationshole");
    Json guildDonateConfig = table("guilddonateconfig");
    Json guildRedConfig = table("redenvelopeconfig");
    Json serverHaremCfg = table("beautyconfig");
    Json serverHaremPetCfg = table("beautypetconfig");
    // Keyed by the "buff" of a companion's row. The texts and amounts of the effects it lists are
    // in "buffeffectconfig" and "buffeffectexp", which aren't bound here but read through
    // ConfigFunc.
    Json haremSkill = table("buffconfig");
    // Holds the level curves of the companions; the "exp_table" of a companion's row picks one.
    Json haremExp = table("beautyexp");
    Json haremItemCfg = table("beautyfoodconfig");
    // Keyed by star as text. An "add" of 120 means 120 percent of the plain stats, not 120 on top
    // of them.
    Json serverUpStarAdd = table("weaponstarattr");
    // Keyed by the piece's required level first and by the star second, both as text.
    Json serverUpStarCost = table("upweaponstar");
    Json serverCardStageFillCfg = table("cardstagefillconfig");
    Json serverTimeDungeonCfg = table("timedungeonconfig");
    Json wowBoxCfg = table("wowboxconfig");
    Json fightExtraCfg = table("fightextraconfig");
    Json gemCommonConfig = table("gemcommonconfig");
    Json mineConfig = table("mineconfig");
    Json slgComConfig = table("slgcommonconfig");
    Json wallConfig = table("wallconfig");
    Json officeConfig = table("officeconfig");
    Json guildSkillCfg = table("guildtechconfig");
    Json slgmonCfg = table("slgmonconfig");
    Json shaper1 = table("shaper1");
    Json shaper2 = table("shaper2");
    Json serverMonmonSterCfg = table("monmonsterconfig");
    Json serverBaseFashionDict = Json::object();  // no table fills it

private:
    // Sets registry_ first; the default initialisers of the tables then run over it, which is all
    // the work there is to binding.
    explicit DICT(const ConfigFunc& registry) : registry_(registry) {}
    Json table(std::string_view name) const;
};

// The last step of a login's configuration update: binds `DICT` and tells the user record the highest VIP level.
void bindTables();
