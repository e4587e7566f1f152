/*
 * Looks through the network interfaces at a fixed interval and keeps the answer in
 * Device::hasNetwork, telling listeners when it changes.
 */
#include "phone/InternetCheck.h"

#include <ifaddrs.h>
#include <net/if.h>

#include <utility>

#include "engine/Device.h"
#include "engine/template/Templates.h"

COMPONENT(InternetCheck);

namespace {

constexpr double kSecondsBetweenLooks = 2;

// A running interface with an address, other than the device's way to itself.
bool HasNetwork() {
  ifaddrs* all = nullptr;
  if (getifaddrs(&all) != 0) return true;  // nobody can tell
  bool found = false;
  for (ifaddrs* one = all; one && !found; one = one->ifa_next) {
    // An interface may come without an address, so the pointer is checked before its family is
    // read.
    bool hasAddress =
        one->ifa_addr && (one->ifa_addr->sa_family == AF_INET || one->ifa_addr->sa_family == AF_INET6);
    found = hasAddress && (one->ifa_flags & IFF_RUNNING) && !(one->ifa_flags & IFF_LOOPBACK);
  }
  freeifaddrs(all);
  return found;
}

}  // namespace

void InternetCheck::OnStart() {
  // The first look only sets the starting value; no event is sent for it.
  Of<Device>().hasNetwork = HasNetwork();
  CallEvery(kSecondsBetweenLooks, kSecondsBetweenLooks, &InternetCheck::Look);
}

void InternetCheck::Look() {
  bool now = HasNetwork();
  // The new value is stored before anybody is told, so a listener that reads the device already
  // finds it.
  if (std::exchange(Of<Device>().hasNetwork, now) != now) onConnectionUpdate(now);
}
