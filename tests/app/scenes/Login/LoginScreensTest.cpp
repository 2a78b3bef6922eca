// The rows of the server chooser and the queue. The start and main scenes end the session that the table plays in:
// LoginRoadTest looks at those, and plays them at random.

#include "app/Screens/ScreenTable.h"
#include "app/scenes/UI/Login/AreaChooseLayer.h"
#include "app/scenes/UI/Login/QueueLayer.h"

namespace {

constexpr char fiveCharacters[] = R"({"recent_login": 2, "uids": [
    {"area_id": 1, "username": "Xuande", "lv": 60, "vip_lv": 3, "avatar": "1_leader"},
    {"area_id": 12, "username": "LadyOfTheRivers", "lv": 100, "vip_lv": 16, "avatar": "2_leader", "frame": "vip_15"},
    {"area_id": 4, "username": "Mengde", "lv": 8, "avatar_info": {"avatar": "4_leader", "frame": "vip_1"}},
    {"area_id": 9, "username": "Zhongmou", "lv": 35, "vip_lv": 12, "avatar": "3_leader", "frame": "vip_12"},
    {"area_id": 3, "username": "Fengxian", "lv": 1, "avatar": "1_leader"}]})";

void openChooser(TestStage& stage, std::string_view characters) {
    stage.merge(characters);
    open<AreaChooseLayer>(stage.scene(), AreaChooseLayer::OnChoice());
}

void openGroup(TestStage& stage) {
    openChooser(stage, fiveCharacters);
    stage.frame().tap("group1");
}

void queue(TestStage& stage) {
    auto& box = stage.add<QueueLayer>();
    box.onChooseArea = [&box] { box.remove(); };
}

}  // namespace

SCREENS(Login) {
    return {
        {"AreaChoose-new", [](TestStage& stage) { openChooser(stage, R"({"uids": [], "recent_login": ""})"); },
         ScreenRow::outside},
        {"AreaChoose-characters", [](TestStage& stage) { openChooser(stage, fiveCharacters); }, "closeNode"},
        {"AreaChoose-group", openGroup, "area7"},
        {"Queue", queue, "queueBtn", 6},
    };
}
