#pragma once

#include "app/Common/Screens/CLayerBase.h"

// A page of the campaign's story. With a floor it opens or closes that floor, else the room.
struct Interlude {
    std::string roomId;
    bool isEnd = false;
    std::string floor;
};

// Shows a page of text over every screen, after the floor's name where it opens a floor. A touch fades it out; then
// `onClose` comes.
class ComDungeonInterlude : public CLayerBase {
public:
    explicit ComDungeonInterlude(Interlude page) : CLayerBase{{.over = Over::interlude}}, page_(std::move(page)) {}

protected:
    void appear(std::function<void()> then = {});  // fades the layout's "page" in

    const Interlude page_;

private:
    void initUI() override;
    std::string story() const;
    void showFloorName();
    bool touchBegan(const Touch&) override;

    Handle appearing_;
    bool takesTouch_ = false;
};

// The first floor opens and closes with a picture instead.
class ComDungeonInterludeOne final : public ComDungeonInterlude {
public:
    using ComDungeonInterlude::ComDungeonInterlude;

private:
    void initUI() override;
};

// Opens the right one of the two on the running scene. When it closes, `func` runs and then `nextPageFunc`.
ComDungeonInterlude& openInterlude(Interlude, Callback<> func = {}, Callback<> nextPageFunc = {});
