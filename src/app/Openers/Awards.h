#pragma once

#include <string_view>

class Json;

void showAwardsOneByOne(const Json& awardList);  // a reply's "award_show", over the running scene
bool isOpenGuideRunning(std::string_view id);    // a guide may move the page that it teaches to the front
