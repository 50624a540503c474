#pragma once
#include <functional>
#include <map>
#include <string>

class SceneObject;
struct App;

// Typical data for screens that are empty until their code fills them. Screenshots use it, for reviews and to compare a screen before
// and after a change: ./run shot BankPopup
using Samples = std::map<std::string, std::function<void(SceneObject& copy, App& app)>>; // by template path

// The entry point of a feature: what it adds to the game. src/app/Features.cpp lists all features by name, and calls a function in each
// feature's own folder:
//
//     Feature ShopFeature() {
//         return {.addComponents = [] { ComponentTypes::Add<BankPopup, PackSlot>(); },
//                 .samples = {{"BankPopup", [](SceneObject& copy, App& app) { copy.Need<BankPopup>().Init(app); }}},
//                 .registerServices = [](App& app) { app.Register<Shop>(std::make_shared<ShopService>(app)); }};
//     }
struct Feature {
    std::function<void()> addComponents = [] {}; // registers the feature's components for templates; called once per process
    Samples samples = {};
    std::function<void(App&)> registerServices = [](App&) {}; // registers the feature's services with an App, also in tests
};
