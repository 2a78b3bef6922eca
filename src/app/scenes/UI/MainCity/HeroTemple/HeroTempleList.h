#pragma once

#include "app/Common/Screens/BaseDlg1.h"

// The temple: every god, owned, callable or locked, and what the owned ones give the leader. The city opens it.
class HeroTempleList final : public BaseDlg1 {
public:
    void cbGacha();  // opens the trial, whose close is the temple's too

    const std::vector<std::string>& gods() const { return gods_; }  // as the grid shows them

private:
    void initUI() override;
    void updateUI() override;
    void fill(const Ui& cell, const std::string& godId);
    void openGod(const std::string& godId);
    void myNewBie();

    std::vector<std::string> gods_;
    GridView* grid_ = nullptr;
};
