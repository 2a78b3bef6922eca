#pragma once

#include "app/scenes/UI/HeroSys/Book/HeroRecruit.h"

// How many of a hero's shards the player has, and where more are to be had. With enough, it recruits.
class HeroPatchLayer final : public RecruitingLayer {
public:
    explicit HeroPatchLayer(std::string_view cid) : RecruitingLayer(cid) {}

private:
    void initUI() override;
    void onEnter() override;

    std::vector<std::string> sources_;
};
