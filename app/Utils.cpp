/*
 * Reads facts about the device and converts times. Most device getters pass their value through
 * Logged, which writes it to the log and returns it.
 */
#include "app/Utils.h"

#include "base/Log.h"
#include "engine/Device.h"
#include "engine/Engine.h"

namespace {

template <class T>
T Logged(T value) {
  Log::Info("UDID : {}", value);
  return value;
}

}  // namespace

std::string Utils::GetDeviceID() {
  // Doesn't go through Logged, so the identifier isn't written to the log here.
  return Of<Device>().Identifier();
}

std::string Utils::GetDeviceModel() {
  return Logged(Of<Device>().Model());
}

int Utils::GetDeviceRAM() {
  return Logged(Of<Device>().MemoryMegabytes());
}

std::string Utils::GetDeviceOS() {
  return Logged(Of<Device>().System());
}

std::string Utils::GetDeviceGPUName() {
  return Logged(Of<Device>().Graphics());
}

DateTime Utils::FormattedUTC(double milliseconds) {
  return DateTime::Local(int64_t(milliseconds));
}

DateTime Utils::RecordTimeNow() {
  return DateTime::Utc(TheLoop().UtcMilliseconds());
}

std::string Utils::RecordTimeDiff(const DateTime& since) {
  // 250 milliseconds give "250 ms"; from 1000 on it switches to seconds, so 1250 gives "1.25 sec".
  int64_t passed = TheLoop().UtcMilliseconds() - since.AsUtc();
  return passed < 1000 ? fmt::format("{} ms", passed) : fmt::format("{} sec", double(passed) / 1000);
}
