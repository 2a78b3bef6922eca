#pragma once

#include "app/Common/Screens/CLayerBase.h"

// The game's handbook, read from the table "guideconfig": groups that fold out into entries, each of which opens a
// page.
class GuideLayer final : public CLayerBase {
public:
    GuideLayer() : CLayerBase{{.bDark = true}} {}

private:
    struct Entry {
        std::string titleS;
        Json content;
    };
    struct Group {
        std::string title;
        std::vector<Entry> tList;
    };

    void initUI() override;
    static Group groupOf(const Json& row);

    std::vector<Group> groups_;
};

// A page of the handbook: one text, or numbered paragraphs that scroll. A touch that begins outside closes it.
class GuideInfoLayer final : public CLayerBase {
public:
    GuideInfoLayer(std::string title, Json content)
        : CLayerBase{{.bDark = true}}, title_(std::move(title)), content_(std::move(content)) {}

private:
    void initUI() override;
    void touchedOutside() override { dismiss(); }
    void addText(Node& panel);
    void addParagraphs(Node& panel);

    std::string title_;
    Json content_;
};
