#pragma once

#include <map>

#include "app/Common/Toolkit.h"
#include "app/Data/Social/WebSocketProxy.h"

class GridView;

// Whom the player can talk with in private: his friends, as the chat server names them, and strangers who have written
// to him. Where only one has written, nobody has to choose him. It belongs to the chat panel and listens as long as
// that.
class ChatFriendBtnList final : public Node, public WebTarget {
public:
    explicit ChatFriendBtnList(Size size) : view_(size) {}

    Callback<> onSelect;                                         // after every redraw, with `selectUid` as it is then
    const std::string& selectUid() const { return selectUid_; }  // empty for nobody

    void doRequire();
    void setOpen(bool open) { open_ = open; }  // the panel: only then are the rows drawn
    void setStranger(std::map<std::string, Json> writers) { strangers_ = std::move(writers); }
    // An empty uid keeps the selection.
    void updateUI(std::string_view uid = {});
    bool empty() const { return rows_.empty(); }
    void clear();  // until the next redraw

private:
    struct Partner {
        std::string uid, name;
        Json lv, head;
        bool online = false, myfrend = false;

        int order() const { return (myfrend ? 100 : 0) + (online ? 50 : 0); }
    };

    void init() override;
    void cbWebRequest(std::string_view type, const Json& list) override;
    static Partner partnerOf(const Json& record);
    void collectRows();
    std::string onlyPartner() const;  // who has written, or else who is there; empty when there are several, or none
    void redraw();
    void fill(const Ui& cell, const Partner&);

    Size view_;
    GridView* list_ = nullptr;
    std::vector<Json> friends_;
    std::map<std::string, Json> strangers_;  // by uid
    std::vector<Partner> rows_;
    std::string selectUid_;
    bool open_ = false;
};
