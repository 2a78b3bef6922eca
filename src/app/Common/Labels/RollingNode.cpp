/*
 * Scrolls queued texts through the strip one at a time. `rollingAction` keeps itself going: the
 * end of a scroll drops the front text and calls it again, until the batch is empty and the node
 * hides. New texts gather in a second queue, which becomes the batch when `setContent` finds the
 * first one empty.
 */
#include "app/Common/Labels/RollingNode.h"

#include "app/Common/Screens/BaseScene.h"
#include "engine/text/Label.h"
#include "engine/widgets/Layout.h"

namespace {
constexpr double SpeedX = 40;  // a text scrolls one second for every so many points of its width
}

RollingNode* RollingNode::getInstance() {
    const BaseScene* scene = BaseScene::current();
    return scene ? &scene->marquee() : nullptr;
}

void RollingNode::init() {
    m_lbText = &Layout::load(*this, "CSB/Common/RollingNode.csb").get<Label>("rollingText");
    initUI();
}

void RollingNode::initUI() {
    m_contentData.clear();
    m_allData.clear();
    // A scroll left running would later pop its text from the emptied batch.
    m_lbText->stopAllActions();
    rollingAction();
}

void RollingNode::setContent(const std::vector<std::string>& texts) {
    m_allData.insert(m_allData.end(), texts.begin(), texts.end());
    if (!m_contentData.empty()) return;
    m_contentData.swap(m_allData);
    rollingAction();
}

void RollingNode::rollingAction() {
    while (!m_contentData.empty() && m_contentData.front().empty()) m_contentData.pop_front();
    visible = !m_contentData.empty();
    if (!visible) return;

    m_lbText->setText(m_contentData.front());
    m_lbText->pos.x = m_lbText->parent()->size.width;
    // Only the text's width sets the time, though the strip's width is crossed too: 400 points
    // take 10 s, and shorter texts move faster.
    const float width = m_lbText->size.width;
    m_lbText->run(seq(moveTo(width / SpeedX, {-width, m_lbText->pos.y}), call([this] {
                          m_contentData.pop_front();
                          rollingAction();
                      })));
}
