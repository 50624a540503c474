#pragma once
#include <functional>
#include <string>

class SceneObject;
struct App;

// All features together; the list stands in Features.cpp.
namespace Features {
void AddComponents();                                   // once a program
void PlugInto(App& app);
const std::function<void(SceneObject&, App&)>* FindSample(const std::string& templatePath);    // null: the template speaks for itself
}
