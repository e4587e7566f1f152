#pragma once

#include "match/Board.h"
#include "match/SavedGames.h"

// Offline matches that wait to be played on: five at most, the oldest goes first.
namespace SavedMatches {

SaveGameDetails Load();
// The running match as it stands; one that was loaded before takes its own place again.
void Save(const std::string& title);
// The match that was loaded is over or given up.
void RemoveLoaded();
void Remove(int saveGameId);
// The title that the save dialog proposes.
std::string DefaultTitle();

// Goes on with this one.
void Resume(const SavedGameData& saved);
// Whose dice fall how, and what the seat in turn does next.
void RestoreTurn(const SavedGameData& saved, Board& board);

}  // namespace SavedMatches
