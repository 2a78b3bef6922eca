/*
 * Lists the server's requests once and derives from that list both an enum and a constant lookup
 * table. `REQUEST_TABLE` applies whatever `ROW` means at the moment to each line: first to make
 * the enumerators of `Request`, then to fill `Requests::table`. Both run through the lines in the
 * same order, so a request's number is its index in the table, and `methodOf` and `has` rely on
 * that. `byMethod` goes the other way, from the text to the request. A new request therefore needs
 * one line in the list and nothing else here.
 */
#pragma once

#include <cstdint>
#include <optional>
#include <string_view>

// Every request that the game's servers know: its constant, its method or path, and how it differs from the ordinary.
// clang-format off
#define REQUEST_TABLE(ROW) \
    /* Account, base data and profile */ \
    ROW(KREQOpenId, "open_id/", infoServer | plainPath | repeatable) \
    ROW(KREQLOGIN, "login/", infoServer | plainPath) \
    ROW(KREQCONFIGLIST, "main.check_list") \
    ROW(KREQMERGETAG, "main.merge_tag") \
    ROW(GetBaseData, "main.get_base_data") \
    ROW(NewDayInfo, "main.new_day_info", look) \
    ROW(MainGetName, "main.name_leader") \
    ROW(KREQNotice, "notice/", plainPath | look) \
    ROW(MainPublicizePic, "main.publicize_pic", look) \
    ROW(MainActivesTime, "main.actives_time", look) \
    ROW(MainEnterTitle, "main.enter_title", look) \
    ROW(MainUseTitle, "main.use_title") \
    ROW(LeaderGetAvatarInfo, "leader.get_avatar_info", look) \
    ROW(LeaderSetAvatar, "leader.set_avatar") \
    ROW(FriendInputGiftCode, "friend.input_gift_code") \
    ROW(MainNoticeWorld, "main.notice_world", polled) \
    ROW(KREQINFO, "info/") \
    ROW(KREQCONFIGSPECIFY, "main.get_config_specify", unmerged) \
    ROW(TEST, "dungeon_activity.test") \
    ROW(ARInvite, "active.ar_invite") \
    /* Heroes and their gear */ \
    ROW(CardEatItem, "cards.card_eat_item") \
    ROW(CardStageUp, "cards.card_up_stage", holdsKarma) \
    ROW(CardFillUpStageDemand, "cards.fill_up_stage_demand") \
    ROW(CardStarUp, "cards.card_up_star", holdsKarma) \
    ROW(CardUnderstand, "cards.card_understand") \
    ROW(CardItemExchangeUnderstand, "cards.item_exchange_understand") \
    ROW(CardResetUnderstand, "cards.reset_understand") \
    ROW(CardSkillUp, "cards.skill_up") \
    ROW(BuyBuySkillPoint, "buy.buy_skill_point") \
    ROW(CardMakeCardsByPatch, "cards.make_cards_by_patch") \
    ROW(CardMakeStageItem, "cards.make_stage_item") \
    ROW(CardCardInit, "cards.card_init") \
    ROW(CardCardCraft, "cards.card_craft") \
    ROW(CardCardCraft2, "cards.card_craft2") \
    ROW(CardMeDisintegrate, "cards.me_disintegrate") \
    ROW(CardsUpOfficelv, "cards.up_office_lv") \
    ROW(CardsInstantOfficeCd, "cards.instant_office_cd") \
    ROW(WeaponUpLv, "weapons.up_lv") \
    ROW(WeaponUsedBy, "weapons.used_by") \
    ROW(WeaponUpRefine, "weapons.up_refine") \
    ROW(WeaponMakeWeaponByPatch, "weapons.make_weapon_by_patch") \
    ROW(WeaponTreasureUse, "weapons.treasure_use") \
    ROW(TreasureRefineUp, "weapons.treasure_refine_up") \
    ROW(TreasureLvUp, "weapons.treasure_lv_up") \
    ROW(WeaponInit, "weapons.weapon_init") \
    ROW(WeaponTreasureInit, "weapons.treasure_init") \
    ROW(WeaponDisintegrate, "weapons.disintegrate") \
    ROW(ArmorsUsedBy, "armors.used_by") \
    ROW(ArmorsUpLv, "armors.up_lv") \
    ROW(ArmorsUpStage, "armors.armor_up_stage") \
    ROW(CardsInfo, "cards.cards_info", look) \
    ROW(AddCard, "cards.add_card") \
    ROW(CardEvolution, "cards.card_evolution") \
    ROW(ProduceAnima, "cards.produce_anima") \
    ROW(WeaponInfo, "weapons.weapon_info", look) \
    ROW(AddWeapon, "weapons.add_weapon") \
    ROW(WeaponProduceUra, "weapons.produce_aura") \
    ROW(AddFashion, "fashion.add_fashion") \
    ROW(FashionUsedBy, "fashion.used_by") \
    /* Dungeons and battles */ \
    ROW(DungeonInfo, "dungeon.info", look) \
    ROW(BuyResetRoom, "buy.reset_room") \
    ROW(DungeonStart, "dungeon.start") \
    ROW(DungeonEnd, "dungeon.end", holdsLevelUp) \
    ROW(DungeonClear, "dungeon.clear") \
    ROW(DungeonGetWorldAward, "dungeon.get_world_award") \
    ROW(DungeonSpecialDungeonInfo, "dungeon.special_dungeon_info", look) \
    ROW(DungeonSpecialStart, "dungeon.special_start") \
    ROW(DungeonSpecialEnd, "dungeon.special_end", holdsLevelUp) \
    ROW(DungeonSpecialClear, "dungeon.special_clear") \
    ROW(DungeonClearExpeditionMon, "dungeon.clear_expedition_mon") \
    ROW(DungeonTimeClear, "dungeon.time_clear") \
    ROW(TimeDungeonStart, "dungeon.time_dungeon_start") \
    ROW(TimeDungeonEnd, "dungeon.time_dungeon_end", holdsLevelUp) \
    ROW(BuyBuyTime, "buy.buy_time") \
    ROW(DungeonKillGeneralInfo, "dungeon.kill_general_info", look) \
    ROW(DungeonKillGeneralStart, "dungeon.kill_general_start") \
    ROW(DungeonKillGeneralEnd, "dungeon.kill_general_end") \
    ROW(DungeonOpenKillGeneralBox, "dungeon.open_kill_general_box") \
    ROW(DungeonResetKillGeneral, "dungeon.reset_kill_general") \
    ROW(DungeonClearKillGeneral, "dungeon.clear_kill_general") \
    ROW(OpenKillGeneralGoldBox, "dungeon.open_kill_general_gold_box") \
    ROW(OpenBatchGeneralGoldBox, "dungeon.open_batch_general_gold_box") \
    ROW(GodPalceInfo, "god_palace.info", look) \
    ROW(GodPalceFightStart, "god_palace.fight_start") \
    ROW(GodPalceFightEnd, "god_palace.fight_end") \
    ROW(GodPalceOpenBox, "god_palace.open_box") \
    ROW(GodPalceDungeonClear, "god_palace.dungeon_clear") \
    ROW(StarDungeonStart, "star.dungeon_start") \
    ROW(StarDungeonEnd, "star.dungeon_end") \
    ROW(StarBuyStarCnt, "star.buy_star_cnt") \
    ROW(StarRefreshBoss, "star.refresh_boss") \
    ROW(GodDungeonInfo, "god.dungeon_info", look) \
    ROW(GodStart, "god.start") \
    ROW(GodEnd, "god.end") \
    ROW(GodClear, "god.clear") \
    ROW(NightStrikeInfo, "night_strike.info", look) \
    ROW(StartEscort, "night_strike.start_escort") \
    ROW(ForceEndEscort, "night_strike.force_end_escort") \
    ROW(RefreshEscortChest, "night_strike.refresh_escort_chest") \
    ROW(GetEscortCandidates, "night_strike.get_escort_candidates", look) \
    ROW(EscortInfo, "night_strike.escort_info", look) \
    ROW(ViewRecords, "night_strike.view_records") \
    ROW(StrikeStart, "night_strike.strike_start") \
    ROW(StrikeEnd, "night_strike.strike_end") \
    ROW(MainRevive, "main.revive") \
    ROW(DungeonRefreshKillGeneral, "dungeon.refresh_kill_general") \
    ROW(DungeonResetWho, "dungeon.reset_who") \
    ROW(GetEscortAward, "night_strike.get_escort_award") \
    ROW(TeamSuitRooms, "team.suit_rooms", look) \
    ROW(TeamRoomInfo, "team.room_info", look) \
    ROW(TeamCreateRoom, "team.create_room") \
    ROW(TeamExitRoom, "team.exit_room") \
    /* Arenas */ \
    ROW(PvpGetPvpInfo, "pvp.get_pvp_info", look) \
    ROW(PvpSetDefendDeck, "pvp.set_defend_deck") \
    ROW(PvpRefreshOpponent, "pvp.refresh_opponent") \
    ROW(PvpResetPvpCd, "pvp.reset_pvp_cd") \
    ROW(BuyBuyPvp, "buy.buy_pvp") \
    ROW(PvpStartFight, "pvp.start_fight") \
    ROW(PvpEndFight, "pvp.end_fight") \
    ROW(PvpQuit, "pvp.quit") \
    ROW(PvpGetTop50, "pvp.get_top50", look) \
    ROW(PvpRecord, "pvp.record", look) \
    ROW(FriendFightStart, "friend.fight_start") \
    ROW(FriendFightEnd, "friend.fight_end") \
    ROW(WarlordsGetWarInfo, "warlords.get_war_info", look) \
    ROW(WarlordsSetDefendDeck, "warlords.set_defend_deck") \
    ROW(WarlordsMinusWarTimes, "warlords.minus_war_times") \
    ROW(WarlordsRefreshOpponent, "warlords.refresh_opponent") \
    ROW(WarlordsResetWarCd, "warlords.reset_war_cd") \
    ROW(BuyBuyWar, "buy.buy_war") \
    ROW(WarlordsStartFight, "warlords.start_fight") \
    ROW(WarlordsEndFight, "warlords.end_fight") \
    ROW(WarlordsQuit, "warlords.quit") \
    ROW(WarlordsGetTop50, "warlords.get_top50", look) \
    ROW(WarlordsRecord, "warlords.record", look) \
    ROW(ChaosGetChaosInfo, "chaos.get_chaos_info", look) \
    ROW(ChaosSetDefendDeck, "chaos.set_defend_deck") \
    ROW(ChaosRefreshOpponent, "chaos.refresh_opponent") \
    ROW(ChaosResetChaosCd, "chaos.reset_chaos_cd") \
    ROW(BuyBuyChaos, "buy.buy_chaos") \
    ROW(ChaosStartFight, "chaos.start_fight") \
    ROW(ChaosEndFight, "chaos.end_fight") \
    ROW(ChaosGetTop50, "chaos.get_top50", look) \
    ROW(ChaosRecord, "chaos.record", look) \
    /* Draws, temple, shops and top-up */ \
    ROW(GachaGetGachaInfo, "gacha.get_gacha_info", look) \
    ROW(GachaGoldGacha, "gacha.gold_gacha") \
    ROW(GachaCoinGacha, "gacha.coin_gacha") \
    ROW(GachaVipGacha, "gacha.vip_gacha") \
    ROW(gachaLimitGachaInfo, "gacha.limit_gacha_info", look) \
    ROW(gachaLimitGacha, "gacha.limit_gacha") \
    ROW(gachaGetjifenAward, "gacha.get_jifen_award") \
    ROW(gachaPreview, "gacha.preview", look) \
    ROW(WeaponGachaInfo, "gacha.weapon_gacha_info", look) \
    ROW(WeaponGacha, "gacha.weapon_gacha") \
    ROW(GodCallGod, "god.call_god") \
    ROW(GodStarUp, "god.star_up") \
    ROW(GodLvUp, "god.lv_up") \
    ROW(GodGodDeck, "god.god_deck") \
    ROW(GodSetGodItem, "god.set_god_item") \
    ROW(GodProduceGitem, "god.produce_gitem") \
    ROW(ShopShopInfo, "shop.shop_info", look) \
    ROW(ShopRefreshGood, "shop.refresh_good") \
    ROW(ShopBuy, "shop.buy") \
    ROW(MainRefreshGoods, "main.refresh_goods", look) \
    ROW(BuyBuyStamina, "buy.buy_stamina") \
    ROW(BuyBuySStamina, "buy.buy_s_stamina") \
    ROW(BuyBuyTicket, "buy.buy_ticket") \
    ROW(BuyBuyGold, "buy.buy_gold") \
    ROW(BuyBuyCardExpItems, "buy.buy_card_exp_items") \
    ROW(BuyUseItems, "buy.use_items") \
    ROW(PackOpenBox, "pack.open_box") \
    ROW(MainGetChargeInfo, "main.get_charge_info", look) \
    ROW(MainCheckPfDefine, "main.check_pf_define", quiet) \
    ROW(MainCheckCpDefine, "main.check_cp_define", quiet) \
    ROW(MainCreate_Order, "main.create_order") \
    ROW(MainSetChargeTag, "main.set_charge_tag") \
    ROW(MainBuy_VipPack, "main.buy_vip_pack") \
    ROW(MainGetFirstChargeAwardInfo, "main.get_first_charge_award_info", look) \
    ROW(MainGetFirstChargeAward, "main.get_first_charge_award") \
    ROW(KREQ_ChargeApple, "charge_apple/", plainPath | formPost) \
    ROW(KREQ_ChargeGoogle, "charge_google/", plainPath | formPost) \
    ROW(HiredPeopel, "casern.hired_peopel") \
    ROW(CasernEvolution, "casern.evolution") \
    ROW(CasernGetKing, "god.get_king") \
    ROW(ShopOtherShopInfo, "shop.other_shop_info", look) \
    ROW(ShopRefreshOtherShop, "shop.refresh_other_shop") \
    ROW(ShopOtherShopBuy, "shop.other_shop_buy") \
    /* Activities and awards */ \
    ROW(ActiveGetActiveInfo, "active.get_active_info", look) \
    ROW(ActiveHaveALook, "active.have_a_look", look | quiet) \
    ROW(ActiveGetAward, "active.get_award") \
    ROW(ActiveTimeAwardInfo, "active.time_award_info", look) \
    ROW(ActiveBuyGrowthFund, "active.buy_growth_fund") \
    ROW(ActiveBuySmashHammer, "active.buy_smash_hammer") \
    ROW(ActiveSmashEgg, "active.smash_egg") \
    ROW(ActiveRefreshSmashEgg, "active.refresh_smash_egg") \
    ROW(ActiveSmashEggAwardPreview, "active.smash_egg_award_preview", look) \
    ROW(ActiveRollLuckyWheel, "active.roll_lucky_wheel") \
    ROW(KREQ_ActiveExchange_LuckyWheel, "active.exchange_lucky_wheel") \
    ROW(ActiveLuckyWheelRank, "active.lucky_wheel_rank", look) \
    ROW(Active_RollLuckyGrid, "active.roll_lucky_grid") \
    ROW(Active_RefreshLuckyGrid, "active.refresh_lucky_grid") \
    ROW(KREQ_ActiveBuy_FlashSale, "active.buy_flash_sale") \
    ROW(ARGachaInfo, "active.ar_gacha_info", look) \
    ROW(ARGacha, "active.ar_gacha") \
    ROW(ActiveGetUsualActiveInfo, "active.get_usual_active_info", look) \
    ROW(ActiveGetUsualAward, "active.get_usual_award") \
    ROW(ActiveShareTag, "active.share_tag") \
    ROW(ActiveShareHonorTag, "active.share_honor_tag") \
    ROW(ActiveFiveStarAssessSign, "active.five_star_assess_sign") \
    ROW(BuyGetStamimaFree, "buy.get_stamima_free") \
    ROW(ActiveGetReturnInfo, "active.get_return_info", look) \
    ROW(ActiveGetReturnAward, "active.get_return_award") \
    ROW(ActiveGetJoyInfo, "active.get_joy_info", look) \
    ROW(ActiveGetJoyAward, "active.get_joy_award") \
    ROW(ActiveGetJoyFinalAward, "active.get_joy_final_award") \
    ROW(ActiveGetJackpotInfo, "active.get_jackpot_info", look) \
    ROW(ActiveRollJackpot, "active.roll_jackpot") \
    ROW(Active_LotteryInfo, "active.lottery_info", look) \
    ROW(Active_LotteryDetail, "active.lottery_detail", look) \
    ROW(Active_MyLotteryInfo, "active.my_lottery_info", look) \
    ROW(Active_BuyLottery, "active.buy_lottery") \
    ROW(Active_MyHitLog, "active.my_hit_log", look) \
    ROW(WorshipWorshipInfo, "worship.worship_info", look) \
    ROW(WorshipSetWeekAward, "worship.set_week_award") \
    ROW(WorshipKneelOther, "worship.kneel_other") \
    ROW(MainGetRedGift, "main.get_red_gift") \
    /* Mail, friends, gifts and rankings */ \
    ROW(MailGetMails, "mail.get_mails", look) \
    ROW(MailDelete, "mail.delete") \
    ROW(MailDeleteAll, "mail.delete_all") \
    ROW(MailGetAward, "mail.get_award") \
    ROW(MailGetAllAward, "mail.get_all_award") \
    ROW(FriendGetFriendList, "friend.get_friend_list", look) \
    ROW(FriendAddFriend, "friend.add_friend") \
    ROW(FriendDelFriend, "friend.del_friend") \
    ROW(FriendGetRecommendFriends, "friend.get_recommend_friends", look) \
    ROW(doBlackUid, "friend.do_black_uid") \
    ROW(GiftGiftInfo, "gift.gift_info", look) \
    ROW(GiftOtherGiftInfo, "gift.other_gift_info", look) \
    ROW(GiftGiveGift, "gift.give_gift") \
    ROW(MainTotalTops, "main.total_tops", look) \
    ROW(MainSingleTop, "main.single_top", look) \
    ROW(MainUserDeckMessage, "main.user_deck_message", look) \
    ROW(MainUserDetailMessage, "main.user_detail_message", look) \
    ROW(FriendSendGift, "friend.send_gift") \
    ROW(FriendGetGift, "friend.get_gift") \
    ROW(ChatSendSay, "chat.send_say") \
    /* Guild */ \
    ROW(CheckGuildInfo, "guild.check_guild_info", look) \
    ROW(GuildSearchGuild, "guild.search_guild", look) \
    ROW(GuildApplyGuild, "guild.apply_guild") \
    ROW(GuildCancelApply, "guild.cancel_apply") \
    ROW(GuildAutoEnterGuild, "guild.auto_enter_guild") \
    ROW(GuildCreateGuild, "guild.create_guild") \
    ROW(GuildGuildDetails, "guild.guild_details", look) \
    ROW(GuildEnterGuild, "guild.enter_guild", look) \
    ROW(EditGuildNotice, "guild.edit_guild_notice") \
    ROW(GuildEditApplyCondition, "guild.edit_apply_condition") \
    ROW(GuildDditIntroduce, "guild.edit_introduce") \
    ROW(GuildmMyGuildMember, "guild.my_guild_member", look) \
    ROW(GuildDealApply, "guild.deal_apply") \
    ROW(GuildAppointPosition, "guild.appoint_position") \
    ROW(GuildRemovePosition, "guild.remove_position") \
    ROW(GuildDelMember, "guild.del_member") \
    ROW(GuildAbdication, "guild.abdication") \
    ROW(GuildDelLasyLeader, "guild.del_lasy_leader") \
    ROW(GuildQuit, "guild.quit") \
    ROW(GuildDelGuild, "guild.del_guild") \
    ROW(GuildGuildLog, "guild.guild_log", look) \
    ROW(GuildMyGuildTripod, "guild.my_guild_tripod", look) \
    ROW(GuildBuyPrayTimes, "guild.buy_pray_times") \
    ROW(GuildPray, "guild.pray") \
    ROW(GuildDayPrayTop, "guild.day_pray_top", look) \
    ROW(GuildAllPrayTop, "guild.all_pray_top", look) \
    ROW(GuildMyGuildTree, "guild.my_guild_tree", look) \
    ROW(GuildShakeTree, "guild.shake_tree") \
    ROW(GuildPickTreeGold, "guild.pick_tree_gold") \
    ROW(GuildMoneyOrder, "guild.money_order", look) \
    ROW(GuildMyDonateSystem, "guild.my_donate_system", look) \
    ROW(GuildMyDonate, "guild.my_donate") \
    ROW(GuildMyDonateTop, "guild.my_donate_top", look) \
    ROW(GuildMyLoongSystem, "guild.my_loong_system", look) \
    ROW(GuildLoongBreak, "guild.loong_break") \
    ROW(GuildSetLoongDeck, "guild.set_loong_deck") \
    ROW(BuyLoongTimes, "buy.loong_times") \
    ROW(GuildLoongClear, "guild.loong_clear") \
    ROW(GuildLoongFightEnd, "guild.loong_fight_end") \
    ROW(GuildGetLoongBox, "guild.get_loong_box") \
    ROW(GuildsLoongTop, "guild.guilds_loong_top", look) \
    ROW(SingleGuildLoongTop, "guild.single_guild_loong_top", look) \
    ROW(GuildMonsTowerInfo, "guild.mons_tower_info", look) \
    ROW(GuildUnlockMonBox, "guild.unlock_mon_box") \
    ROW(GuildSetTommorrowFloor, "guild.set_tommorrow_floor") \
    ROW(GuildBuyMonTowerCnt, "guild.buy_mon_tower_cnt") \
    ROW(GuildMonsStart, "guild.mons_start") \
    ROW(GuildMonsEnd, "guild.mons_end") \
    ROW(GuildOpenMonBox, "guild.open_mon_box") \
    ROW(GuildSpoilInfo, "guild.spoil_info", look) \
    ROW(GuildSpoilApply, "guild.spoil_apply") \
    ROW(GuildSpoilCancel, "guild.spoil_cancel") \
    ROW(GuildSpoilAccept, "guild.spoil_accept") \
    ROW(GuildSpoilReject, "guild.spoil_reject") \
    ROW(GuildMonTowerTop, "guild.mon_tower_top", look) \
    ROW(GuildAllMon_TowerTop, "guild.all_mon_tower_top", look) \
    ROW(GuildMyRedEnvelope, "guild.my_red_envelope", look) \
    ROW(GuildSendRedEnvelope, "guild.send_red_envelope") \
    ROW(GuildGetRedEnvelope, "guild.get_red_envelope") \
    ROW(GuildRedEnvelopeDetail, "guild.red_envelope_detail", look) \
    ROW(guild_guild_groupon_info, "guild.guild_groupon_info", look) \
    ROW(guild_get_groupon_award, "guild.get_groupon_award") \
    ROW(GuildGuildAndFriends, "guild.guild_and_friends", look) \
    ROW(GuildSend, "guild.send") \
    ROW(GuildGuildList, "guild.guild_list", look) \
    ROW(GuildLoongFightStart, "guild.loong_fight_start") \
    /* World map */ \
    ROW(SlgReccomendCategory, "slg.reccomend_category", look) \
    ROW(SlgChooseCategory, "slg.choose_category") \
    ROW(SlgBlockInfo, "slg.block_info", look) \
    ROW(SlgSlgInfo, "slg.slg_info", look) \
    ROW(SlgAttack, "slg.attack") \
    ROW(SlgWithdraw, "slg.withdraw") \
    ROW(SlgHalfTroopTime, "slg.half_troop_time") \
    ROW(SlgScoute, "slg.scoute") \
    ROW(SlgDeclareWar, "slg.declare_war") \
    ROW(SlgMigrate, "slg.migrate") \
    ROW(SlgSetDefendDecks, "slg.set_defend_decks") \
    ROW(RestoreDeckHp, "slg.restore_deck_hp") \
    ROW(SlgWallLvUp, "slg.wall_lv_up") \
    ROW(SlgRestoreWallHp, "slg.restore_wall_hp") \
    ROW(SlgCancelWallUpCd, "slg.cancel_wall_up_cd") \
    ROW(SlgBuyMaxEvent, "slg.buy_max_event") \
    ROW(slg_start_attack_muster, "slg.start_attack_muster") \
    ROW(slg_join_attack_muster, "slg.join_attack_muster") \
    ROW(slg_withdraw_attack_muster, "slg.withdraw_attack_muster") \
    ROW(slg_send_attack_muster, "slg.send_attack_muster") \
    ROW(slg_join_defend_muster, "slg.join_defend_muster") \
    ROW(slg_withdraw_defende_muster, "slg.withdraw_defende_muster") \
    ROW(slg_half_muster_troop, "slg.half_muster_troop") \
    ROW(SlgUserResumes, "slg.user_resumes", look) \
    ROW(SlgcollectResources, "slg.collect_resources") \
    ROW(SlgBuyResources, "slg.buy_resources") \
    ROW(SlgFindPersion, "slg.find_persion", look) \
    ROW(SlgWarAvoid, "slg.war_avoid") \
    ROW(GuildTechInfo, "guild.tech_info", look) \
    ROW(GuildAccelerateTech, "guild.accelerate_tech") \
    ROW(GuildUpgradeTech, "guild.upgrade_tech") \
    /* Leader, god weapons, gems, companions and star signs */ \
    ROW(LeaderDecorationUp, "leader.decoration_up") \
    ROW(LeaderAllDecorationUp, "leader.all_decoration_up") \
    ROW(LeaderUseLWeapon, "leader.use_l_weapon") \
    ROW(LeaderSellLWeapons, "leader.sell_l_weapons") \
    ROW(LeaderChooseSecondAttr, "leader.choose_second_attr") \
    ROW(LeaderExchangeAttr, "leader.exchange_attr") \
    ROW(LeaderLeqRecover, "leader.leq_recover") \
    ROW(LeaderUpWeaponStar, "leader.up_weapon_star") \
    ROW(LeaderShapeshift, "leader.shapeshift") \
    ROW(LeaderBuyShaper, "leader.buy_shaper") \
    ROW(BuyRemoveFashion, "buy.remove_fashion") \
    ROW(BuyUseFashionLgw, "buy.use_fashion_lgw") \
    ROW(GWLGWInfo, "god_weapon.lgw_info", look) \
    ROW(GWUseulgw, "god_weapon.use_ulgw", recomputesHeroes) \
    ROW(GWdUpulgw, "god_weapon.up_ulgw") \
    ROW(GWdisulgw, "god_weapon.dis_ulgw") \
    ROW(GWdUpFineUp, "god_weapon.fine_up") \
    ROW(GWdUpInherit, "god_weapon.inherit") \
    ROW(GWdRecastUlgw, "god_weapon.recast_ulgw") \
    ROW(GemLgwPutGem, "gem.lgw_put_gem", recomputesHeroes) \
    ROW(GemDecorationPutGem, "gem.decoration_put_gem", recomputesHeroes) \
    ROW(GemLgwOpenHole, "gem.lgw_open_hole") \
    ROW(GemDecorationOpenHole, "gem.decoration_open_hole") \
    ROW(GemGemOut, "gem.gem_out", recomputesHeroes) \
    ROW(GemGemBestSuit, "gem.gem_best_suit", recomputesHeroes) \
    ROW(GemGemProduce, "gem.gem_produce") \
    ROW(GemTotalGemLvUp, "gem.total_gem_lv_up") \
    ROW(GemMineInfo, "gem.mine_info", look) \
    ROW(DigGem, "gem.dig_gem") \
    ROW(BeautyInfo, "beauty.info", look) \
    ROW(BeautyUnlock, "beauty.unlock") \
    ROW(ChangeStatus, "beauty.change_status") \
    ROW(ChangeName, "beauty.change_name") \
    ROW(UseDelicacy, "beauty.use_delicacy") \
    ROW(StarStarInfo, "star.star_info", look) \
    ROW(StarCallFace, "star.call_face", recomputesHeroes) \
    ROW(StarMakeStar, "star.make_star") \
    ROW(StarMakeSoul, "star.make_soul") \
    ROW(StarMakeCard, "star.make_card")
// clang-format on

enum class Request : uint16_t {
// Keeps the name and drops the rest of the line. The trait names in that rest are declared further
// down, in `Requests`, and would not be known here; since the macro discards them, the compiler
// never sees them at this point. The "..." is needed because some lines have two arguments and
// others three.
#define ROW(name, ...) name,
    // Numbers run from 0 in the order of the list: `KREQOpenId` is 0, `KREQLOGIN` 1,
    // `KREQCONFIGLIST` 2. A line put in between moves the numbers of those after it, so a number
    // means something within one build only. What is stored or sent should be the method's text.
    REQUEST_TABLE(ROW)
#undef ROW
};
using Req = Request;  // `send(Req::CardStarUp, ...)`

namespace Requests {

// One bit each, so that a line can join several with "|": `infoServer | plainPath | repeatable` is
// 1 + 2 + 16 = 19. The enum is unscoped because the lines use the bare names and because "|" then
// yields a plain number that fits `Row::traits`. Bits 0 to 10 are taken; a sixteen-bit field
// leaves room up to bit 15, and a wider trait needs a wider type both here and in `Row`.
enum Trait : uint16_t {
    // Carried by the open id and login requests, both of which have `plainPath` as well. The two
    // traits are separate bits: this one is about where a request goes, the other about how its
    // address is built, and `KREQNotice` has the second without the first.
    infoServer = 1 << 0,        // goes there instead of the area's logic server
    // The text of such a line is a path and not the name of a method. The trait has to be written
    // out, for the slash at the end of the text sets nothing here.
    plainPath = 1 << 1,         // "notice/?..." instead of "api/?method=...&..."
    // Used by the two requests that report a charge of an app store. They have `plainPath` too,
    // which makes their traits 2 + 4 = 6; neither bit brings the other with it.
    formPost = 1 << 2,          // posted as a form, unsigned
    // One of the two traits that make `isAside` true. `ActiveHaveALook` has both, while
    // `MainCheckPfDefine` and `MainCheckCpDefine` have this one alone, since they don't fill a
    // screen.
    quiet = 1 << 3,             // runs without the connecting dialog
    // `KREQOpenId` alone has it. For a request that spends or claims something it would be wrong,
    // as a second tap could then send the same thing twice.
    repeatable = 1 << 4,        // is sent even while an equal one is under way
    // For `KREQCONFIGSPECIFY`, whose sender has to take what it needs from the reply itself,
    // because nothing of it shows up in a store.
    unmerged = 1 << 5,          // its success reaches no store
    // Stands on the ends of the ordinary, special and timed dungeons. Other battles' ends, such as
    // `GodEnd` or `StarDungeonEnd`, go without it, so a new kind of battle has to choose: the
    // trait fits only where a result screen does show the level-up.
    holdsLevelUp = 1 << 6,      // the battle's result screen shows the level-up
    // For the two hero upgrades `CardStageUp` and `CardStarUp`. Whoever sends a request with this
    // trait takes on the duty of showing the bonds; without that step the player would not be told
    // of the change.
    holdsKarma = 1 << 7,        // the sender shows the changed bonds after its own animation
    // Found on requests that act beyond a single hero: using a god weapon, putting in or taking
    // out gems, and calling a star's face. A request that changes one hero's gear, such as
    // `WeaponUsedBy`, doesn't carry it.
    recomputesHeroes = 1 << 8,  // changes the attributes of every hero
    // `MainNoticeWorld` is the one request with it. It has neither `look` nor `quiet`, so
    // `isAside` answers false for it; code that wants to treat the poll as a background matter has
    // to ask for this trait by itself.
    polled = 1 << 9,            // sent by the background poll: without a retry number, and its reply is never merged
    // The other trait that makes `isAside` true, and the most frequent in the list. It is a
    // promise about the server's side: a request that spends, claims or changes something must not
    // have it, even when its reply also fills a screen. That is why `DungeonInfo` has it and
    // `DungeonStart` has not.
    look = 1 << 10,             // fills a screen, and takes or gives nothing
};

// The members stand in the order of a line's arguments after the name, because the table fills
// them by position. It has to remain a plain aggregate for that, so that a line with a text and no
// traits works as well.
struct Row {
    // Views a string literal, which lives as long as the program, so nothing is copied or freed.
    // The texts should differ from line to line: if two were equal, `byMethod` would find only the
    // first.
    std::string_view method;
    // The 0 serves the lines without a third argument. `has` then answers false for whichever
    // trait is asked, which makes the request an ordinary one.
    uint16_t traits = 0;
};

// The second pass over the list drops the name and keeps the rest, so the line of `CardStageUp`
// becomes {"cards.card_up_stage", holdsKarma}. It has to stand after `Trait` and inside this
// namespace, where the bare trait names are found. The size is left to the compiler, and `inline`
// gives the program one table however many sources include it.
inline constexpr Row table[] = {
#define ROW(name, ...) {__VA_ARGS__},
    REQUEST_TABLE(ROW)
#undef ROW
};

// The enumerator is used as the index without a check: `KREQLOGIN` is 1, and the second row holds
// "login/". A `Request` cast from a number outside the list would read beyond the table, so
// numbers from elsewhere must not be turned into one unchecked.
constexpr std::string_view methodOf(Request request) {
    return table[size_t(request)].method;
}

// Leaves the trait's bit or 0, which becomes true or false. `KREQNotice` has 2 + 1024 = 1026: with
// `look`, 1024 remains and the answer is true; with `quiet`, which is 8, nothing remains. It is
// meant for one trait at a time, since a mask of several would be true as soon as one of them is
// set.
constexpr bool has(Request request, Trait trait) {
    return table[size_t(request)].traits & trait;
}

// Whether it goes out beside what the player does.
constexpr bool isAside(Request request) {
    // Either trait is enough: `NewDayInfo` qualifies through `look`, `MainCheckPfDefine` through
    // `quiet`. A request that changes something and shows the connecting dialog, such as
    // `ShopBuy`, has neither.
    return has(request, look) || has(request, quiet);
}

// The reverse of `methodOf`, for code that holds the text and needs the request. The whole text
// must match, slash and case included: "login/" gives `KREQLOGIN`, "login" gives nothing. It
// searches from the front, row by row, so the cost grows with the list.
constexpr std::optional<Request> byMethod(std::string_view method) {
    // The reference matters: the row's distance from the start of the table is the request's
    // number. With a copy, `&row` would point outside the table and the subtraction would have no
    // meaning.
    for (const Row& row : table)
        if (row.method == method) return Request(&row - table);
    // An unknown text has to be told apart from a find, and no number is free to stand for it, as
    // 0 is `KREQOpenId`. Callers must check before they use the result.
    return std::nullopt;
}

}  // namespace Requests

#undef REQUEST_TABLE
