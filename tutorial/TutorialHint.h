#pragma once

// The hint of the two-player tutorial on the home screen. It gives way to what opens over it and comes back
// when that has gone; both do nothing elsewhere, or as long as the first tutorial isn't through.
void HideFTUE2P();
void ShowLudoFtue2P();
