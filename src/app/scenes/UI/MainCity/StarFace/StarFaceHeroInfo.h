#pragma once

#include "app/Common/Screens/CLayerBase.h"

// One kind of star piece: what it is, where it falls, how many are held. To manage it means to break copies up.
class StarFaceHeroInfo final : public CLayerBase {
public:
    enum class Mode { display, manage };

    StarFaceHeroInfo(std::string starId, Mode mode)
        : CLayerBase{{.bDark = true, .animType = LBAnimType::SCALEOUT}}, starId_(std::move(starId)), mode_(mode) {}

private:
    void initUI() override;
    void updateUI() override;
    void decompose();

    const std::string starId_;
    const Mode mode_;
};

// How many copies to break up, and what they give. It closes with `Changed::yes` once that is done.
class StarFaceDecompose final : public CLayerBase {
public:
    explicit StarFaceDecompose(std::string starId) : CLayerBase{{.bDark = true}}, starId_(std::move(starId)) {}

private:
    void initUI() override;
    void cbRequest(Request, const Json&) override { deleteMe(Changed::yes); }
    void showCount(int64_t);
    void confirm();

    const std::string starId_;
    int64_t count_ = 0;
};
