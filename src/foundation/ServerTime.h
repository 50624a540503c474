#pragma once
#include <cstdint>
#include "foundation/DateTime.h"

// The clock of every rule that depends on time: the device's, corrected by what the game server last said.
namespace ServerTime {

void SetTime(int64_t timeMillis);                       // Unix milliseconds, from a reply of the server
int64_t GetOffset();                                    // server minus device, in milliseconds; 0 until the first reply
int64_t GetTimeUnixMillis();
void GetTimeUnixMillis(int64_t& serverTime, int64_t& localTime, int64_t& offset);     // all of one moment
int64_t GetTimeUnixSeconds();
DateTime GetUtcNow();

}
