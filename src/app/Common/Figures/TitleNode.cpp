/*
 * Builds a title animation and a guild label anew at each `show`, and lets them alternate if both
 * are given. The fades act on this node, whose opacity the children share, while `visible` decides
 * which of the two is seen.
 */
#include "app/Common/Figures/TitleNode.h"

#include "app/Common/Figures/ArmatureFile.h"
#include "app/Data/Rules/Colors.h"
#include "engine/base/Format.h"
#include "engine/figure/Figure.h"
#include "engine/text/Label.h"

std::string TitleNode::file() {
    return ArmatureFile::ui("title");
}

void TitleNode::show(std::string_view titleId, std::string_view guildName) {
    removeChildren();
    // The old cycle holds bare pointers to the children just removed, so it must not run on.
    stopAllActions();
    passesOpacity = true;
    // The old cycle may have been stopped in the middle of a fade.
    opacity = 255;

    Node* title = titleId.empty() ? nullptr : &addTitle(titleId);
    Node* guild = guildName.empty() ? nullptr : &addGuild(guildName);
    if (!title || !guild) return;

    const auto turnTo = [title, guild](const Node* shown) {
        return call([=] { guild->visible = !(title->visible = shown == title); });
    };
    guild->visible = false;
    // Each swap follows a fade-out, so it isn't seen. A round gives the title 1 + 2 + 1 = 4
    // seconds and the guild 1 + 1 = 2.
    run(forever(seq(turnTo(title), fadeIn(1), delay(2), fadeOut(1), turnTo(guild), fadeIn(1), fadeOut(1))));
}

// "1_title" plays "title1".
Node& TitleNode::addTitle(std::string_view titleId) {
    const size_t cut = titleId.find('_');
    auto& title = add<Figure>(file());
    title.name = "title";
    title.z = 100;
    title.play(cut == titleId.npos ? std::string(titleId)
                                   : formatText("%s%s", titleId.substr(cut + 1), titleId.substr(0, cut)),
               Figure::Loop::forever);
    return title;
}

Node& TitleNode::addGuild(std::string_view guildName) {
    auto& guild = add<Label>(formatText("【%s】", guildName), 25, QualityColor::yellow);
    guild.name = "guildLabel";
    guild.setOutline(Color::black, 2);
    return guild;
}
