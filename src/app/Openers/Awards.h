#pragma once

#include <string_view>

class Json;

void showAwardsOneByOne(const Json& awardList);   // a reply's "award_show", over the running scene
void showAwardsAtOnce(const Json& awardList);     // the same, as a list
void showAwardsFittingly(const Json& awardList);  // one by one when a hero or stamina is among them
bool isOpenGuideRunning(std::string_view id);     // a guide may move the page that it teaches to the front
