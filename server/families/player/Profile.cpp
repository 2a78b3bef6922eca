// The player's name, head, frame and title, and gift codes.

#include <algorithm>

#include "rules/protocol/TypedText.h"
#include "rules/trade/Prices.h"
#include "server/Routes.h"
#include "server/families/battles/Campaign.h"
#include "server/families/heroes/Army.h"
#include "server/people/People.h"

namespace {

constexpr size_t longestName = 15;
constexpr int proposalsInAList = 10;

// The names are compared as they are, so two that differ only in case are different names.
bool isTaken(const Call& call, std::string_view name) {
    return std::ranges::count(People::ofArea(call), name, &Resident::name) > 0;
}

// Picks at most ten given names at random, puts a random family name before each, and then drops
// those already in use. As nothing is drawn to replace them, the list can be shorter than ten, or
// empty.
Json proposals(Call& call, std::string_view list) {
    const std::vector<Json> families = call.own("names").need("family").items();
    std::vector<Json> names = call.own("names").need(list).items();
    // Shuffled before the cut, or the same first ten of the list would be proposed every time.
    call.world.random.shuffle(names);
    // The minimum keeps `resize` from filling a shorter list up with empty entries.
    names.resize(std::min<size_t>(names.size(), proposalsInAList));
    for (Json& name : names) name = call.world.random.pick(families).needText() + name.needText();
    std::erase_if(names, [&](const Json& name) { return isTaken(call, name.toText()); });
    return Json::array(names);
}

// Serves both the first naming and a later renaming. The name is checked before it is stored, so a
// refused one leaves the old name in place.
void takeName(Call& call) {
    const std::string name = call.name("name", longestName);
    require(!isTaken(call, name), "That name is taken.");
    call.account.property.username = name;
}

// The leader's id is also the id of his portrait, so one value sets both. The step is stored
// before `startGuide` gets the account.
void setLeader(Call& call, const std::string& leader, int tutorialStep) {
    Account& account = call.account;
    account.property.leader = account.property.avatar_info.avatar = leader;
    account.property.newbie_step = tutorialStep;
    startGuide(account, call.content());
}

// Having no leader yet is the condition for all that follows, so the welcome letter is mailed only
// with the first leader.
void createLeader(Call& call) {
    const std::string leader = call.fields["leader_id"].toText();
    require(!call.account.hasLeader(), "You have a leader already.");
    require(leader == "1_leader" || leader == "2_leader", "There is no such leader.");
    // This already stores the name, so it comes after the other checks: a wrong leader id must not
    // leave a name behind.
    takeName(call);
    setLeader(call, leader, 1);
    const Json letter = call.own("mails").need("welcome");
    call.mail(call.account.uid, {.cause = "welcome",
                                 .title = letter.need("title").needText(),
                                 .from = letter.need("from").needText(),
                                 .text = letter.need("text").needText()});
}

// One request serves three purposes. With `leader_id` it creates the leader, with neither field it
// answers with proposals, and with `name` alone it renames for a price.
void nameLeader(Call& call) {
    if (call.fields["leader_id"].exists()) return createLeader(call);
    if (!call.fields["name"].exists())
        return call.result({{"male", proposals(call, "male")}, {"female", proposals(call, "female")}});
    // Asked only now, because a new player needs the proposals before he has a leader.
    require(call.account.hasLeader(), "Create your leader first.");
    takeName(call);
    // Reached only when the name was accepted, so a name that is taken costs nothing.
    call.pay("coin", renamePrice);
}

// What frames and titles ask for; `need` names any of the three.
bool meets(const Account& account, const Json& need) {
    // What isn't named counts as 0 and so asks for nothing: a need of level 30 alone leaves VIP
    // level and heroism free.
    return account.property.lv >= need["lv"].toInt() && account.vipLv >= need["vip_lv"].toInt() &&
           account.property.gift.heroism >= need["heroism"].toInt();
}

// Locked frames are listed too, with status 0. A frame without a need is open to everybody, unlike
// a title without one.
void listFrames(Call& call) {
    std::vector<Json> frames;
    for (const auto& [id, frame] : call.own("frames").members())
        frames.push_back(
            frame.with({{"frame_id", id}, {"icon", id}, {"status", meets(call.account, frame["need"]) ? 1 : 0}}));
    call.result({{"avatar_info", Json::array(frames)}});
}

// A request changes either the frame or the portrait; if it brings both fields, only the frame
// counts.
void setAvatar(Call& call) {
    Property& property = call.account.property;
    if (const Json id = call.fields["frame"]; id.exists()) {
        const Json frame = call.own("frames")[id.toText()];
        require(frame.exists() && meets(call.account, frame["need"]), "That frame is still locked.");
        property.avatar_info.frame = id.toText();
        return;
    }
    const std::string head = call.fields["avatar"].toText();
    // A portrait can be the leader's own, that of an owned shaper, or that of a hero in the army.
    require(head == property.leader || property.owned_shaper.contains(head) ||
                call.account.state<Army>().heroes.contains(head),
            "That portrait is not yours yet.");
    property.avatar_info.avatar = head;
}

// A title that names no need is won elsewhere, in an arena or a guild.
bool hasTitle(const Account& account, const std::string& id, const Json& title) {
    return account.titles.contains(id) || (!title["need"].empty() && meets(account, title["need"]));
}

// The item stays as a keepsake.
void giveTitle(Account& account, const Content& content, const std::string& itemId, int64_t count) {
    account.stuff[itemId] += count;
    account.titles.insert(content.table("itemconfig")[itemId].need("title").needText());
}

// Groups the titles by their type, earned or not, and marks with `got` those the player may wear.
// His heroism stands beside the groups, at the same level of the answer.
void listTitles(Call& call) {
    std::map<std::string, std::vector<Json>> groups;
    for (const auto& [id, title] : call.table("titleconfig").members())
        groups[title.need("title_type").needText()].push_back(
            title.with({{"title_id", id}, {"got", hasTitle(call.account, id, title)}}));
    call.result(toJson(groups).with("heroism", call.account.property.gift.heroism));
}

void useTitle(Call& call) {
    const std::string id = call.fields["title_id"].toText();
    const Json title = call.table("titleconfig")[id];
    require(title.exists() && hasTitle(call.account, id, title), "You haven't earned that title yet.");
    call.account.property.use_title = id;
}

// The code is brought into one form before it is looked up and remembered, so "abc" and "ABC" are
// one code and can be used once. The keys in `gift_codes` have to be in capitals to be found.
void redeemGiftCode(Call& call) {
    // A copied one may end in a blank of any kind.
    std::string code = TypedText::name(call.fields["gift_code"].toText(), std::string::npos);
    // The letter is taken as unsigned because `std::toupper` is undefined for negative values,
    // which a plain `char` can hold.
    std::ranges::transform(code, code.begin(), [](unsigned char letter) { return char(std::toupper(letter)); });
    const Json gift = call.own("gift_codes")[code];
    require(gift.exists(), "There is no such gift code.");
    // `insert` checks and marks in one step: it answers false if the code was there. Unknown codes
    // were turned away before, so they never get into the set.
    require(call.account.usedGiftCodes.insert(code).second, "You have used that gift code already.");
    call.award(gift);
}

// A character begins the tutorial at step 0, the creation of a leader. In an area of full accounts it is given one,
// with a free name, and stands past the tutorial.
void startCharacter(Call& call) {
    Property& property = call.account.property;
    property.newbie = !call.own("areas")[call.account.areaId]["full_account"].toBool();
    if (property.newbie) return;
    // If no proposal is left, the name is made from the uid: "Lord123" for the uid 123.
    property.username = proposals(call, "male")[0].toText("Lord" + call.account.uid);
    setLeader(call, "1_leader", Property::pastTheTutorial);
    makeFull(call.account, call.content(), call.area());
}

// Until there is a leader, each login passes through `startCharacter` again; for a beginner that
// only sets `newbie` once more.
void welcome(Call& call) {
    Property& property = call.account.property;
    if (!call.account.hasLeader()) startCharacter(call);
    // Who is not in the tutorial stands past it, also in an old save: at its first step the city is hidden.
    if (call.account.hasLeader() && !property.newbie) property.newbie_step = Property::pastTheTutorial;
    // Read last, since `startCharacter` may just have given him a leader, and then he no longer
    // counts as new.
    call.reply("is_new", !call.account.hasLeader());
}

}  // namespace

void addProfile(Routes& routes) {
    routes.on(Req::KREQLOGIN, welcome);
    routes.on(Req::MainGetName, nameLeader);
    routes.on(Req::LeaderGetAvatarInfo, listFrames);
    routes.on(Req::LeaderSetAvatar, setAvatar);
    routes.on(Req::MainEnterTitle, listTitles);
    routes.on(Req::MainUseTitle, useTitle);
    routes.on(Req::FriendInputGiftCode, redeemGiftCode);
    routes.givers["ititle"] = giveTitle;
}
