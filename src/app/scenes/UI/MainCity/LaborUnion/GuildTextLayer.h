#pragma once

#include "app/Common/Screens/CLayerBase.h"

// A text that the player writes for others, shown in full as he types.
class GuildTextLayer : public CLayerBase {
protected:
    struct Params {
        std::string title, hint, button;
        size_t longest;  // in characters
        Request request;
        std::string_view field;  // of the request's data
    };
    explicit GuildTextLayer(Params params) : CLayerBase{{.bDark = true}}, params_(std::move(params)) {}

    void initUI() override;
    void cbRequest(Request, const Json&) override { deleteMe(Changed::yes); }

private:
    const Params params_;
};

// The notice that the guild's members read. An empty one clears it.
class MyUnEditLayer final : public GuildTextLayer {
public:
    MyUnEditLayer();
};

// Introduces the guild to all, and announces it in the world's chat. It rests between two advertisements.
class MyUnPostRecruitLayer final : public GuildTextLayer {
public:
    MyUnPostRecruitLayer();

    static int64_t restLeft();  // in seconds; below 0: the next may be posted

private:
    void cbRequest(Request, const Json&) override;
};
