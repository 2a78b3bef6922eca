#pragma once

#include "app/Common/Awards/FoundBoxLayer.h"
#include "app/Data/Rules/StuffInfo.h"

// What a box of the pass held.
class KillGeneralBox final : public CLayerBase {
public:
    explicit KillGeneralBox(Json awardMap)
        : CLayerBase{{.bDark = true, .animType = LBAnimType::SCALEOUT}}, awards_(std::move(awardMap)) {}

private:
    void initUI() override;

    Json awards_;
};

// What a sweep has brought, and how many barriers lie behind the player.
class KillGeneralClear final : public CLayerBase {
public:
    explicit KillGeneralClear(const Json& awardMap);

private:
    void initUI() override;

    std::vector<StuffInfo> awards_;
};

// The gold boxes on offer: one after a barrier's own, or all that a sweep has found. They open once.
class KillGeneralBoxLayer final : public FoundBoxLayer {
public:
    explicit KillGeneralBoxLayer(int64_t boxCount = 0)
        : FoundBoxLayer("CSB/MainCity/KillGeneral/KillGeneralBoxLayer.csb"), boxCount_(boxCount) {}

private:
    void initUI() override;
    std::optional<Offer> offer() const override;
    const Json& content() const override;
    void opened() override;

    int64_t boxCount_;  // 0: the one of a barrier
    bool isOpen_ = false;
};
