#include "app/scenes/UI/Leader/LeaderPage.h"

Owned<LeaderPage> makeEquipPage(MainHeroLayer&) {
    return nullptr;
}
