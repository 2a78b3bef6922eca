/*
 * Keeps the chosen tab, its entries and the grid that draws them in step: updateUI(Tab) replaces
 * all of them together.
 */
#pragma once

#include "app/Common/Screens/BaseDlg1.h"
#include "app/Data/Rules/StuffInfo.h"

class BtnListNode;
class MessageCompositionNode;

// The bag: items and boxes, hero tokens and shards, each as a grid of icons.
class PackLayer final : public BaseDlg1 {
public:
    // Values start at 1; code that indexes by tab subtracts one.
    enum Tab { items = 1, tokens, shards, composition };

    void updateUI(Tab);

private:
    struct Entry {
        StuffInfo stuff;
        bool isNew = false, isRed = false;
    };

    void initUI() override;
    void updateUI() override { updateUI(tab_); }
    void tellOpener() override;
    void addTabs();
    std::vector<Entry> entriesOfTab() const;
    void fill(const Ui& cell, const Entry&);
    void openDetail(const StuffInfo&);
    void showRedTips();
    void myNewBie();

    Tab tab_ = items;
    bool sawItems_ = false, sawTokens_ = false;
    // The grid is bound to this vector once, so it is refilled in place and the grid then told to
    // redraw.
    std::vector<Entry> entries_;
    GridView* grid_ = nullptr;
    BtnListNode* tabs_ = nullptr;
};
