#pragma once
#include <functional>
#include <string_view>

class SceneObject;

// Fills screens that are empty until code gives them data: one function for each screen, with typical data.
using Sample = std::function<void(SceneObject& copy)>;
void JumpTo(std::string_view jumpPoint); // samples start at this point of the story; see JumpPoints.h
void EndSample();                        // call it after the scene is destroyed; the next picture gets a new game
// Returns the function that fills this template; empty if the template needs no data. "WinScreen+events" is the win screen during
// live events.
Sample FindSample(std::string_view templatePath);
