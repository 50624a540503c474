#include "tools/shot/Samples.h"
#include "app/DemoPopup.h"

static void FillDemoPopup(SceneObject& copy) { copy.Need<DemoPopup>().Init(12); }

// Fragments get their texts from whoever uses them.
static Sample Text(std::string path, std::string text) {
    return [path, text](SceneObject& copy) { copy.Find(path)->Need<Label>().SetText(text); };
}

Sample FindSample(std::string_view templatePath) {
    static const std::map<std::string_view, Sample> samples = {
        {"BoosterSlot", Text("badge/count", "3")},
        {"Button", Text("text", "Play")},
        {"DemoPopup", FillDemoPopup},
        {"Goal", Text("count", "18")},
        {"Heading", Text("text", "Boosters")},
        {"PopupFrame", Text("root/ribbon/title", "Title")},
        {"Prizes", Text("text", "You can win")},
    };
    auto found = samples.find(templatePath);
    return found == samples.end() ? Sample() : found->second;
}
