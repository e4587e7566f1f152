#pragma once

// Whom the server makes up where players are missing.

constexpr int kAvatars = 24;  // faces that come with the game, from 0
inline constexpr const char* kStrangers[] = {
    "Layla", "Mateo", "Sofia", "Omar",  "Chloe", "Hugo", "Aisha", "Luca",  "Maya", "Felix", "Priya", "Jonas",
    "Zara",  "Emil",  "Nadia", "Bruno", "Leila", "Theo", "Farah", "Marco", "Ines", "Yusuf", "Elena", "Kenji"};
