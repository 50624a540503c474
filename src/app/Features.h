#pragma once
#include <functional>
#include <string>

class SceneObject;
struct App;

// All features of the game. Features.cpp lists them.
namespace Features {
void AddComponents(); // call it once, at the start of the program
void RegisterServices(App& app);
const std::function<void(SceneObject&, App&)>* FindSample(const std::string& templatePath); // null: the template needs no sample data
}
