#pragma once

#include <deque>

#include "engine/scene/Node.h"

class Label;

// The marquee: a strip near the top of a scene through which the server's messages scroll, one after the other. Every
// `BaseScene` has one, hidden while it is idle.
class RollingNode final : public Node {
public:
    static RollingNode* getInstance();  // the running scene's, if it has one

    void initUI();  // makes it idle, and drops the texts that it has not shown
    // Texts that come while others scroll wait for the first call after those have ended, which may bring none.
    void setContent(const std::vector<std::string>& texts);

private:
    void init() override;
    void rollingAction();

    std::deque<std::string> m_contentData;  // the batch; its first text is on screen
    std::deque<std::string> m_allData;      // waiting
    Label* m_lbText = nullptr;
};
