// What the code asks of features that don't exist yet. An opener logs its name and calls back at once; a value is what
// holds without its feature. Who builds the feature deletes its lines.
//
// Many hands edit this file: write into the section of the feature that is missing, its includes too. A
// heading goes with its last line.

#include "app/NotBuilt.h"

#include <algorithm>
#include <map>

#include "app/Language/Language.h"
#include "app/Openers.h"
#include "app/Openers/Toast.h"
#include "app/scenes/UI/MainCity/City/CityFeatures.h"
#include "engine/base/Log.h"

namespace {

std::nullptr_t absent(std::string_view feature) {
    showToast(Language::getLanText("featureAbsent", feature));
    return nullptr;
}

// A request that the city doesn't send, because the screen for its reply is missing.
struct Unasked {
    static inline std::map<Request, std::string_view> all;

    Unasked(Request request, std::string_view feature) { all[request] = feature; }
};

}  // namespace

bool NotBuilt::lacksScreenOf(Request request) {
    const auto found = Unasked::all.find(request);
    if (found != Unasked::all.end()) absent(found->second);
    return found != Unasked::all.end();
}

// ---- Activities and awards ----

CLayerBase* FromCity::comebackAwards(Node&) {
    return absent("The comeback award");
}

const Unasked carnivalRequest{Req::ActiveGetJoyInfo, "The carnival"};
CLayerBase* FromCity::carnival(Node&) {
    return absent("The carnival");
}

const Unasked worshipRequest{Req::WorshipWorshipInfo, "Worship"};
CLayerBase* FromCity::worship(Node&) {
    return absent("Worship");
}

// Its tick is also what calls `FlowersAndEggs::doShowFlowerAndEgg`.
void NotBuilt::refreshRedGiftBanner(Node&) {}
