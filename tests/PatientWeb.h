#pragma once
#include <unistd.h>
#include "engine/Device.h"
#include "engine/WebRequest.h"
#include "foundation/DateTime.h"

// Scripted players play as quickly as the machine can; a server doesn't answer any quicker. While it is asked, each frame takes a
// little of real time, and the longer the more: a second of theirs is ten of a busy server's. The test server lives by their clock. By its
// own one each answer would take back the minutes that they are ahead, and the day of the test would decide which events run.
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
        const std::string time = "\"time\":";            // when it was asked; the player hears it some frames later
        if (const size_t at = reply.body.find(time + sentAt); at != std::string::npos)
            reply.body.replace(at + time.size(), sentAt.size(), Now());
        patience = 0;
        co_return reply;
    }

private:
    struct Asking {                                     // also ends when nobody waits any more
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
    int asked = 0, patience = 0;                        // milliseconds a frame
    bool isTakingTime = false;
    Owner waiting;
    Web* before;
    Web& real;
};
