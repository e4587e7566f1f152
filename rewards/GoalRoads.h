#pragma once

struct Goal;

// Leads to where that goal is done, from the menu or the map.
void GoToGoal(const Goal& goal);
