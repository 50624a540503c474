#pragma once
#include <unistd.h>
#include "engine/WebRequest.h"

// Scripted players play as quickly as the machine can; a server doesn't answer any quicker. While it is asked, each frame takes a
// little of real time.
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
        co_return co_await real.Send(std::move(request));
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
            usleep(1000);
            co_await NextFrame();
        }
    }
    int asked = 0;
    Owner waiting;
    Web* before;
    Web& real;
};
