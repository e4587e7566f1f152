/*
 * Answers the back key with a fixed toast, changing no screen.
 */
#include "app/RefuseBackKey.h"

#include "app/ToastManager.h"

void RefuseBackKey() {
  ToastManager::Instance()->ShowToast("Back key functionality is not available!");
}
