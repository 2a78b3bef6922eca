#pragma once

#include "engine/widgets/ScrollView.h"

// A row of pages as large as the view. It comes to rest on a page; a swipe turns one page at most.
class PageView : public ScrollView {
public:
    explicit PageView(Size view = {}) : ScrollView(view, Direction::horizontal) {}

    Callback<int> onTurn;  // as it sets out for another page

    Node& addPage();  // an empty holder to the right of the others
    int pageCount() const { return pageCount_; }
    int page() const { return page_; }  // counted from 0
    void turnTo(int page, double seconds = 0.25);

protected:
    void released(Point speed) override;

private:
    int pageCount_ = 0;
    int page_ = 0;
};
