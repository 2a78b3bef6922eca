#pragma once

#include "engine/text/Label.h"

// A number, named "num", between the four step buttons "minusTen", "minus", "plus" and "plusTen"; 486 points wide and
// centred on the node. `NumAddNode` and `NumAddNodeEasy` say what a step does.
class NumPicker : public Node {
public:
    int64_t getNum() const { return num_; }

protected:
    void init() override;
    void showNum(int64_t);
    virtual void stepTo(int64_t proposed) = 0;

private:
    int64_t num_ = 0;
    Label* label_ = nullptr;
};
