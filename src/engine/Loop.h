#pragma once

// Resumes tasks that wait for a frame, a time or a condition. Engine::Frame calls each function at a fixed point of the frame;
// nothing else resumes these tasks.
namespace Loop {

void RunWaits();      // tasks that wait for the next frame, a time or a condition
void RunEndOfFrame(); // tasks that wait until the frame is drawn
int WaitCount();      // number of all these tasks, for leak tests

}
