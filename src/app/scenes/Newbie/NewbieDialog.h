#pragma once

#include "app/scenes/Newbie/GuideStepParams.h"

class Session;

// The guide machine. The tutorial stands at the server's step and a sub-step; an open guide, which teaches a feature
// that has just opened, at an id and a sub-step. A screen that has entered offers every step that it can host, and
// the one that is due fires: stray touches are blocked, unlock pictures play, and a hand points at the target.
//
//     void PrayGodLayer::myNewBie() {  // from onEnter or cbEnterAnim, or once its first reply has built the targets
//         NewbieDialog::offer(*this, [this] {
//             return GuideSteps{{2, 4, ui_.get("btnDraw"), getLanText("PrayGodTip4")},
//                               {.serverStep = "2_5", .myStep = 5, .touchNode = btnStren_, .myEnd = true}};
//         });
//     }
//
// A step that fires is stored at once, and the offers after it see that: list the sub-steps of one guide from the
// last to the first, or offer the next from the `callback`. A pointed tap that comes to nothing, as when its request is
// refused, is asked for twice more. Then an open guide ends, and the tutorial begins its step anew. All of it lives for
// one session.
using GuideSteps = std::vector<GuideStepParams>;

// Which of a battle's two stories.
enum class StoryTime { before, after };

namespace NewbieDialog {

void load(Session&);

// For a screen that hosts steps of both kinds: `showNewbieDelay` and `showOpenNewbieDelay` in one, each with its own
// of the steps. These are asked for after the delay, and only while some guide runs.
void offer(const Mortal& screen, std::function<GuideSteps()> steps, double delay = 0.2);

// The tutorial.
bool inTutorial();
int getServerStep();
int getMyStep();
void setMyStep(int);
void setStepStep();      // to the sub-step at which the city resumes the server's step
void resumeInTheCity();  // the same for a player who is back there with the step undone, as after a lost battle
bool letsHimGo();        // the step was begun anew in vain: the city only shows its way, and he may go another
void showTheWayBack();   // a hand on the way out of the screen in which a lesson has just ended
// Blocks touches for the delay, then calls. Outside the tutorial it does neither.
void showNewbieDelay(const Mortal& screen, double delay, Callback<> makeOffers);
void showNewbieT(const Mortal& screen, GuideStepParams);

// Open guides.
inline constexpr char noGuide[] = "E_E";
const std::string& getOpenStep();
void setOpenStep(std::string_view id);  // another id starts at sub-step 0
int getMyOpenStep();
void setMyOpenStep(int);
void forceRemoveOpen();                    // ends it
std::vector<std::string> getMyOpenRoom();  // the rooms whose first win starts the guide of the same id
// Always calls after the delay. While a guide runs it blocks touches, and leaves them blocked.
void showOpenNewbieDelay(const Mortal& screen, double delay, Callback<> makeOffers = {});
void showOpenNewbie(const Mortal& screen, GuideStepParams);

// The running scene's blockers. One that has stood for six seconds with nothing to tap and no request under way gives
// way, and the tutorial begins its step anew in the city.
void checkNewbieTouch(bool raise);  // unless raised, as `removeNewbieTouch`
void removeNewbieTouch();           // the tutorial's goes, but not between steps that belong together
void hideNewbieTouch();             // it goes in any case
void checkOpenTouch(bool raise);
void removeOpenTouch();

// The guide view, of which there is one at a time: a pointer or a story.
void showTint(const Mortal& owner, GuideStepParams);  // a pointer, whatever the guides say
// A story is a list of pages, each a list of the left and the right speaker's {"id", "content"}.
enum class StoryCover { dark, clear };
void showStoryDialog(const Json& story, const Mortal& owner, Callback<> done, StoryCover = StoryCover::dark);
void showFightDialog(StoryTime, const Mortal& owner, Callback<> done);  // the current room's; without one, done at once
void clearNode();                                                       // it goes, and nobody is told

// A hand that stays on a node, which takes its touches as ever.
void addMyHand(Node*);
void removeMyHand(Node*);

void NewOpen(UnlockPictureSet, const Mortal& owner, Callback<> done);

// Where screens park nodes for the steps of other screens.
enum class Parked {
    btnFight,
    cbtnFight,
    FloorCellBtn,
    GemList,
    ABtnList,
    HeroLayerBack,
    DungeonSceneClose,
    MainHeroLayerBackBtn,
    SmithyEqList,
};
Weak<Node>& newBieBtn(Parked);
bool& cleanCity();  // the city is to close its screens when the guide returns to it

}  // namespace NewbieDialog
