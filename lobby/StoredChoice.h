#pragma once

#include "app/PreferenceKeys.h"
#include "engine/Device.h"
#include "engine/ui/Button.h"
#include "match/rules/GameTypes.h"

// What players choose for a match, and find again the next time.

inline int StoredChoice(EKey key) {
  return Of<Device>().Protected().GetInt(NameOf(key));
}
inline EModeType StoredMode(EKey key) {
  return StoredChoice(key) == int(EModeType::QUICK) ? EModeType::QUICK : EModeType::CLASSIC;
}

// The toggle stands for that value.
inline void Chooses(Toggle& toggle, EKey key, int value, HandlerOf<> chosen) {
  toggle.onChange += {&toggle, [=](bool on) {
                        if (!on) return;
                        Of<Device>().Protected().Set(NameOf(key), value);
                        chosen();
                      }};
}
