// The list of families. Each is a file of these folders that holds its feature's state, handlers, blocks, turn of the
// day and part of the full account; a header beside it only when other families or tests read its state.

#include "server/Routes.h"

#define ADD(family)       \
    void family(Routes&); \
    family(routes)

static Routes routesOfAllFamilies() {
    Routes routes;
    ADD(addLogin);
    ADD(addBaseData);
    ADD(addPlayer);
    ADD(addProfile);
    ADD(addBroadcasts);
    ADD(addMailbox);
    ADD(addTopUp);
    ADD(addFirstTopUp);
    ADD(addItems);
    ADD(addHeroes);
    ADD(addHeroGrowth);
    ADD(addHeroGear);
    ADD(addBarracks);
    ADD(addHeroDraws);
    ADD(addEventDraws);
    ADD(addBag);
    ADD(addSmithy);
    ADD(addLeaderGear);
    ADD(addLeaderEquipment);
    ADD(addGodWeapons);
    ADD(addGems);
    ADD(addGemMine);
    ADD(addCompanions);
    ADD(addDecorations);
    ADD(addLeaderLooks);
    ADD(addTemple);
    ADD(addTempleTrial);
    ADD(addStarSigns);
    ADD(addStarBosses);
    ADD(addBattles);
    ADD(addCampaign);
    ADD(addSpecialDungeons);
    ADD(addSpecialBattles);
    ADD(addTimedTrial);
    ADD(addLastStands);
    ADD(addNightStrike);
    ADD(addGeneralsPass);
    ADD(addGodPalace);
    ADD(addArenas);
    ADD(addFriends);
    ADD(addPlayerCards);
    ADD(addGuilds);
    ADD(addGuildTechnology);
    ADD(addOffices);
    ADD(addCities);
    ADD(addMarches);
    ADD(addRallies);
    ADD(addScouts);
    ADD(addMapClock);
    ADD(addTowerBoxes);  // before the tower, which tells of them
    ADD(addMonsTower);
    ADD(addTowerSpoils);
    ADD(addChat);
    ADD(addGossip);
    ADD(addGifts);
    ADD(addFavours);
    ADD(addPopularity);
    ADD(addBoards);
    ADD(addDonations);
    ADD(addMoneyTree);
    ADD(addGroupBuy);
    ADD(addTripod);
    ADD(addRedPackets);
    ADD(addDragonPulse);
    ADD(addLuckyWheel);
    ADD(addLuckyGrid);
    ADD(addSmashEgg);
    ADD(addFlashSale);
    ADD(addJackpot);
    ADD(addLottery);
    ADD(addPowerRanking);
    ADD(addCameraDraw);
    ADD(addWorship);
    ADD(addRedGifts);
    ADD(addCarnival);
    ADD(addTopUpStreaks);
    ADD(addComeback);
    ADD(addMeals);
    ADD(addRewards);
    ADD(addTimeAwards);
    ADD(addRefills);
    ADD(addMarket);
    ADD(addActivityHub);  // after all who answer the event hub's requests
    ADD(addTutorial);     // last: it judges what the others have done
    return routes;
}

const Routes& allRoutes() {
    static const Routes routes = routesOfAllFamilies();
    return routes;
}
