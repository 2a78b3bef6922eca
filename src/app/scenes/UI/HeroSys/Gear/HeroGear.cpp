// The gear's places on the hero screen.

#include "app/scenes/UI/HeroSys/Gear/Armor/HeroArmorNode.h"
#include "app/scenes/UI/HeroSys/Gear/GearChange.h"
#include "app/scenes/UI/HeroSys/Gear/Treasure/WeaponBabyInfoLayer.h"
#include "app/scenes/UI/HeroSys/Gear/Weapon/WeaponInfoLayer.h"
#include "app/scenes/UI/HeroSys/HeroFeatures.h"

namespace {

// Only the hero's id is passed on, read at the moment of opening. With uid left empty and isSmithy
// false, the popup finds its piece through the hero and may show red dots.
template <class Popup>
CLayerBase* openForHero(HeroLayerNew& screen) {
    return &open<Popup>(screen, GearShown{.ucid = screen.ucid(), .onJump = closeHeroList});
}

}  // namespace

CLayerBase* FromHero::weaponInfo(HeroLayerNew& screen) {
    return openForHero<WeaponInfoLayer>(screen);
}

CLayerBase* FromHero::treasureInfo(HeroLayerNew& screen) {
    return openForHero<WeaponBabyInfoLayer>(screen);
}

CLayerBase* FromHero::treasureChange(HeroLayerNew& screen) {
    return openForHero<WeaponBabyChange>(screen);
}

// Hands ownership of the new node to the caller, unlike the popups above, which are returned as
// plain pointers.
Owned<Node> FromHero::armorTab(HeroLayerNew& screen) {
    return make<HeroArmorNode>(screen);
}
