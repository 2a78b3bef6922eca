#include "server/Routes.h"

#include "server/families/Families.h"

Routes allRoutes() {
    Routes routes;
    addLogin(routes);
    addBaseData(routes);
    addProfile(routes);
    addItems(routes);
    addHeroes(routes);
    addDraws(routes);
    addLeaderGear(routes);
    addGodWeapons(routes);
    addCompanions(routes);
    addTemple(routes);
    addStarSigns(routes);
    addCampaign(routes);
    addFriends(routes);
    addActivities(routes);
    addShops(routes);
    return routes;
}
