#pragma once

#include "app/scenes/Newbie/NewbieDialog.h"
#include "engine/widgets/Layout.h"

// A talk between two speakers over a dimmed screen; each tap turns a page. The guide machine shows it.
class StoryDialog final : public Layer {
public:
    StoryDialog(Json story, NewbieDialog::StoryCover cover) : story_(std::move(story)), cover_(cover) {}

    Callback<> onEnd;  // after the last page, when it has gone

    bool hits(Point) const override { return true; }

private:
    enum class Side { left, right };

    void init() override;
    void talk();
    void refreshPerson(Side);
    void showText(std::string content);
    bool touchBegan(const Touch&) override;
    void touchMoved(const Touch&) override;
    void touchEnded(const Touch&) override;

    Json story_;
    NewbieDialog::StoryCover cover_;
    Layout ui_;
    float textY_ = 0;
    size_t page_ = 0;  // counted from 1
    bool awake_ = false;
    bool tapping_ = false;
};
