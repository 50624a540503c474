#pragma once
#include <unistd.h>
#include "engine/Device.h"
#include "engine/WebRequest.h"
#include "foundation/time/DateTime.h"

// Scripted players play much faster than a person, but a server doesn't reply any faster. So during a request each frame also sleeps,
// longer and longer: in one second of game time, a busy server gets about 15 real seconds.
//
// Each request contains the player's time, and the test server uses that as its own time. If the server used the real time, each reply
// would set the game's clock back, and the date of the test run would decide which events are running.
class PatientWeb : public Web {
public:
    PatientWeb() : before(Replace(nullptr)), real(Instance()) { Replace(this); }
    ~PatientWeb() override {
        waiting.StopAll();
        Replace(before);
    }
    Task<WebReply> Send(WebRequest request) override {
        const Asking now(asked);
        if (!std::exchange(isTakingTime, true)) waiting.Start(TakeTime());
        const std::string sentAt = Now();
        request.headers.emplace_back("X-Player-Time", sentAt);
        WebReply reply = co_await real.Send(std::move(request));
        // The reply contains the time at which the request was sent. Frames have passed since then, so it gets the current time.
        const std::string time = "\"time\":";
        if (const size_t at = reply.body.find(time + sentAt); at != std::string::npos)
            reply.body.replace(at + time.size(), sentAt.size(), Now());
        patience = 0;
        co_return reply;
    }

private:
    struct Asking { // counts a request as under way until it ends or is dropped
        explicit Asking(int& count) : count(count) { ++count; }
        Asking(const Asking&) = delete;
        ~Asking() { --count; }
        int& count;
    };
    static std::string Now() { return std::to_string(DateTime(Device::UtcTicks()).ToUnixMillis()); }
    Task<> TakeTime() {
        while (asked > 0) {
            patience = std::min(patience + patience / 8 + 1, 500);
            usleep(static_cast<useconds_t>(1000 * patience));
            co_await NextFrame();
        }
        isTakingTime = false;
    }
    int asked = 0, patience = 0; // asked: requests under way; patience: milliseconds of sleep per frame
    bool isTakingTime = false;
    Owner waiting;
    Web* before;
    Web& real;
};
