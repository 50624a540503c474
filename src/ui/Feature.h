#pragma once
#include <functional>
#include <map>
#include <string>

class SceneObject;
struct App;

// Screens that show nothing until their code fills them get typical data here. They are judged, and compared after changes,
// with these: ./run shot BankPopup
using Samples = std::map<std::string, std::function<void(SceneObject& copy, App& app)>>;       // by template path

// The door of a feature, and all that the house knows of it. It stands in the feature's own folder; src/app/Features.cpp has
// one line for it:
//
//     Feature ShopFeature() {
//         return {.addComponents = [] { ComponentTypes::Add<BankPopup, PackSlot>(); },
//                 .samples = {{"BankPopup", [](SceneObject& copy, App& app) { copy.Need<BankPopup>().Init(app); }}},
//                 .plugIn = [](App& app) { app.Plug<Shop>(std::make_shared<ShopService>(app)); }};
//     }
struct Feature {
    std::function<void()> addComponents = [] {};        // the kinds of its components, for templates; once a program
    Samples samples = {};
    std::function<void(App&)> plugIn = [](App&) {};     // its services, for each App: the game's, those of tests and pictures
};
