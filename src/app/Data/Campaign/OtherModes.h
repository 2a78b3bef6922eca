#pragma once

// What battles ask of the stores of other modes. Each is defined beside its store.

#include "app/Data/Campaign/Deck.h"

enum class ArenaDeck { attack, defence };

namespace OtherModes {

Deck getArenaDeck(ArenaDeck);
void setArenaAttackDeck(const Deck&);
void setDuelledFriend(const std::string& uid);

Deck getKillGeneralDeck();
void setKillGeneralDeck(const std::string& unit, int slot);

Deck getAcheronDeck();  // of the expedition's world "who"
void setAcheronDeck(const Deck&);
Deck getWarcraftDeck();
void setWarcraftDeck(const std::string& unit, int slot);
void clearWarcraftDeck();
bool isWeakenedInTimeDungeon(std::string_view cid);

}  // namespace OtherModes
