#pragma once

#include "app/Common/Toolkit.h"

struct HaremModule;

// The column of companions' faces, of which one is selected: at first the first.
class HaremBitNode final : public UiNode {
public:
    using OnSelected = Callback<const HaremModule&>;

    explicit HaremBitNode(OnSelected onSelected)
        : UiNode("CSB/MainCity/Harem/HaremBitNode.csb"), onSelected_(std::move(onSelected)) {}

    void updateUI();  // and reports the selected one

private:
    void initUI() override;
    void fill(const Ui& cell, const std::string& id);
    void select(const std::string& id);

    OnSelected onSelected_;
    std::vector<std::string> ids_;
    std::string selected_;
    GridView* list_ = nullptr;
};
