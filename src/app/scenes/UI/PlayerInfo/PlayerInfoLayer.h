#pragma once

#include "app/Common/Screens/CLayerBase.h"

class ComHeroArmature;
class TitleLayer;

// The player's profile: who he is, and the way to his name, head, titles, the notices, the handbook and the settings.
// Opened from the leader panel of the city or of the world map.
class PlayerInfoLayer final : public CLayerBase {
public:
    enum class Context { city, SLG };
    enum Tag { TAGTITLE = 1, TAGNOTICE, TAGFEEDBACK, TAGGUIDES, TAGSETTINGS, TAGLOGOUT, TAGGIFT };

    explicit PlayerInfoLayer(Context context = Context::city) : CLayerBase{{.bDark = true}}, context_(context) {}

private:
    void initUI() override;
    void updateUI() override;
    void cbRequest(Request, const Json&) override;
    void cbRefused(Request) override;
    void addButtonRow();
    bool offers(Tag) const;
    void menuCallback(Tag);
    void openTitles();
    void createHero();

    Context context_;
    ComHeroArmature* hero_ = nullptr;
    Weak<TitleLayer> titles_;  // unseen, and so in nobody's way, until the server has listed them
};
