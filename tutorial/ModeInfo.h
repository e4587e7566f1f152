#pragma once

// Explains the rules of a match to whoever plays by them online for the first time: over its title, so dice and
// board stay free.
void ShowModeInfoOnce(bool isQuick);
