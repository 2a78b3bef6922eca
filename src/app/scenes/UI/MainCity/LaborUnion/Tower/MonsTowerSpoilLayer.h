#pragma once

#include "app/Common/Screens/CLayerBase.h"
#include "app/Data/Rules/StuffInfo.h"

struct SpoilRow {
    std::string item_id;
    int64_t left_cnt = 0;
    StuffInfo item_info;
    std::string uid;  // of the first who asks for it, if the master looks at the requests
};

// What the guild has won in the tower. Each member may ask for one thing; the master hands them out, in the order in
// which they were asked for.
class MonsTowerSpoilLayer final : public CLayerBase {
public:
    MonsTowerSpoilLayer() : CLayerBase{{.bDark = true, .animType = LBAnimType::SCALEOUT}} {}

private:
    enum Tab { spoils = 1, requests };

    void initUI() override;
    void updateUI() override;
    void cbRequest(Request, const Json&) override { updateUI(); }
    void fill(const Ui& cell, const SpoilRow&);
    void addTaker(const Ui& cell, const SpoilRow&);
    void addMastersButtons(const Ui& cell, const SpoilRow&);
    void ask(Request, const Json& data = Json::object());

    Tab tab_ = spoils;
    std::vector<SpoilRow> rows_;
    GridView* list_ = nullptr;
};

// Asks whether the member gives up his place in one line for the end of another.
class MonsTowerApplyLayer final : public CLayerBase {
public:
    MonsTowerApplyLayer(SpoilRow row, Callback<std::string> onConfirm)
        : CLayerBase{{.bDark = true, .animType = LBAnimType::SCALEOUT}},
          row_(std::move(row)),
          onConfirm_(std::move(onConfirm)) {}

private:
    void initUI() override;

    SpoilRow row_;
    Callback<std::string> onConfirm_;
};

// Who waits for one of the spoils.
class MonsTowerQueueLayer final : public CLayerBase {
public:
    explicit MonsTowerQueueLayer(std::string itemId) : CLayerBase{{.bDark = true}}, itemId_(std::move(itemId)) {}

private:
    void initUI() override;

    std::string itemId_;
    std::vector<Json> members_;
};
