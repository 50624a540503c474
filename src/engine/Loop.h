#pragma once

// What moves waiting tasks on. The frame (Engine.cpp) calls each at its place; nothing else resumes them.
namespace Loop {

void RunWaits();            // next frame, seconds, conditions
void RunEndOfFrame();       // after drawing
int WaitCount();            // tasks that wait for a frame or a time, for leak tests

}
