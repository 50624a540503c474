#pragma once
#include <functional>
#include <string_view>

class SceneObject;

// Screens that show nothing until their code fills them get typical data here, one function each. They are judged, and
// compared after changes, with these.
using Sample = std::function<void(SceneObject& copy)>;
void JumpTo(std::string_view jumpPoint);                        // the players of all samples; see JumpPoints.h
void EndSample();                                               // after the scene: the next picture's game knows nothing of this one's
Sample FindSample(std::string_view templatePath);               // empty when the template speaks for itself; may end with "+events"
