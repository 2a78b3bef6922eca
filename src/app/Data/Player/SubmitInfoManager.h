#pragma once

// Tells the host of four moments in a player's life, for its attribution service. Only the editions of the account
// platform do; nothing is awaited.
namespace SubmitInfoManager {

void registrationEvent();
void loginEvent();
void tutorialCompletionEvent();
void levelAchievedEvent(int level);  // only 15, 30, 40, 50 and 60 are told

}  // namespace SubmitInfoManager
