#include "foundation/time/ServerTime.h"
#include "engine/Device.h"

namespace ServerTime {

static int64_t serverMinusDevice = 0;

static DateTime DeviceNow() { return DateTime(Device::UtcTicks()); }

void SetTime(int64_t timeMillis) { serverMinusDevice = DateTime::FromUnixMillis(timeMillis).ToUnixMillis() - DeviceNow().ToUnixMillis(); }
int64_t GetOffset() { return serverMinusDevice; }
int64_t GetTimeUnixMillis() { return DeviceNow().ToUnixMillis() + serverMinusDevice; }
void GetTimeUnixMillis(int64_t& serverTime, int64_t& localTime, int64_t& offset) {
    offset = serverMinusDevice;
    localTime = DeviceNow().ToUnixMillis();
    serverTime = localTime + offset;
}
int64_t GetTimeUnixSeconds() { return GetTimeUnixMillis() / 1000; }
DateTime GetUtcNow() { return DeviceNow() + TimeSpan::FromMilliseconds(serverMinusDevice); }

}
