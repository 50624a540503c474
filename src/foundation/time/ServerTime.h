#pragma once
#include <cstdint>
#include "foundation/time/DateTime.h"

// The clock for all rules that depend on time: the device's clock, corrected by the time in the game server's latest reply.
namespace ServerTime {

void SetTime(int64_t timeMillis); // Unix milliseconds, from a reply of the server
int64_t GetOffset();              // server minus device, in milliseconds; 0 until the first reply
int64_t GetTimeUnixMillis();
void GetTimeUnixMillis(int64_t& serverTime, int64_t& localTime, int64_t& offset); // returns all three for the same moment
int64_t GetTimeUnixSeconds();
DateTime GetUtcNow();

}
