#pragma once
#include <functional>
#include <string_view>

class SceneObject;

// Screens that show nothing until their code fills them get typical data here, one function each. They are judged, and
// compared after changes, with these.
using Sample = std::function<void(SceneObject& copy)>;
void JumpTo(std::string_view jumpPoint);                        // the player of all samples; see JumpPoints.h
Sample FindSample(std::string_view templatePath);               // empty when the template speaks for itself
