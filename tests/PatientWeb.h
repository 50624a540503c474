#pragma once
#include <unistd.h>
#include "engine/WebRequest.h"

// Scripted players play as quickly as the machine can; a server doesn't answer any quicker. While it is asked, each frame takes a
// little of real time, and the longer the more: a second of theirs is enough for a busy machine, too.
class PatientWeb : public Web {
public:
    PatientWeb() : before(Replace(nullptr)), real(Instance()) { Replace(this); }
    ~PatientWeb() override {
        waiting.StopAll();
        Replace(before);
    }
    Task<WebReply> Send(WebRequest request) override {
        const Asking now(asked);
        if (asked == 1) waiting.Start(TakeTime());
        WebReply reply = co_await real.Send(std::move(request));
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
    Task<> TakeTime() {
        while (asked > 0) {
            patience = std::min(patience + 1, 50);
            usleep(static_cast<useconds_t>(1000 * patience));
            co_await NextFrame();
        }
    }
    int asked = 0, patience = 0;                        // milliseconds a frame
    Owner waiting;
    Web* before;
    Web& real;
};
