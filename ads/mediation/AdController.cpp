#include "ads/mediation/AdController.h"

#include "engine/template/Templates.h"

COMPONENT(AdController);

bool AdController::LoaderActive() const {
  return false;
}

void AdController::OnAdRetryClose() {}

void AdController::UnRegisterCallBack(const VideoStatusEvent&) {}
