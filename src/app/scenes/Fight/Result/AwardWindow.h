#pragma once

#include "app/Common/Screens/CLayerBase.h"
#include "app/Data/Rules/StuffInfo.h"

struct StaminaBonus;

// The base of the windows that show what a won fight, or a sweep, has yielded. Their layouts begin with the part
// "CSB/Fight/AwardWindow.csb"; what it has nothing to show for stays hidden. The battle has shown a new level before it
// opens one.
class AwardWindow : public CLayerBase {
public:
    enum class Of { fight, sweep };

protected:
    explicit AwardWindow(Of of, Params params = {.bDark = true}) : CLayerBase(params), of_(of) {}

    // With the button that leaves, once, and after a fight the one to its statistics.
    void loadWindow(std::string_view layout);
    void showAwards(std::vector<StuffInfo>);  // a row, centred as long as it fits; none: a line says so
    void showBonus(const StaminaBonus&);

    bool afterFight() const { return of_ == Of::fight; }
    virtual void leave();  // back to the screen that started the fight; a sweep's window closes

private:
    const Of of_;
    bool left_ = false;
};
