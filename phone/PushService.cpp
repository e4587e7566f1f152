/*
 * Makes the token from a hash of the device's identifier, so the same identifier gives the same
 * token; listeners must be attached before they ask.
 */
#include "phone/PushService.h"

#include "base/Cipher.h"
#include "base/Text.h"
#include "engine/Device.h"

void PushService::RequestToken() {
  onToken(ToHex(Sha256("push " + Of<Device>().Identifier())));
}
