#pragma once

#include "app/Common/Screens/CLayerBase.h"

struct CardModule;

// A popup that recruits a hero from its shards, and then closes with `Changed::yes`.
class RecruitingLayer : public CLayerBase {
protected:
    explicit RecruitingLayer(std::string_view cid) : CLayerBase{{.bDark = true}}, cid_(cid) {}

    const CardModule& hero() const;
    void recruit();

    const std::string cid_;

private:
    void cbRequest(Request, const Json&) final { deleteMe(Changed::yes); }
};

// The one for a hero whose shards are enough: its figure and its price.
class HeroRecruit final : public RecruitingLayer {
public:
    explicit HeroRecruit(std::string_view cid) : RecruitingLayer(cid) {}

private:
    void initUI() override;
};
