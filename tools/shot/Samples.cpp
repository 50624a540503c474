#include "tools/shot/Samples.h"
#include "app/DemoPopup.h"

static void ShowDemoPopup(SceneObject& copy) { copy.Need<DemoPopup>().SetLevel(12); }

Sample FindSample(std::string_view templatePath) {
    static const std::map<std::string_view, Sample> samples = {
        {"DemoPopup", ShowDemoPopup},
    };
    auto found = samples.find(templatePath);
    return found == samples.end() ? Sample() : found->second;
}
