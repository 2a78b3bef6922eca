#pragma once

#include <optional>

#include "engine/base/Callback.h"

class Mortal;

// The top-up screen; given a VIP level, on the page of its privileges.
void openTopUp(Mortal& opener, Callback<> onClose = {}, std::optional<int> vipPage = {});
void openBuySStamina(Mortal& opener);
void openBuyTicket(Mortal& opener);
void openBuyStamina(Mortal& opener);
