#include "devconsole/Match3ReplayUI.h"
#include <filesystem>
#include "engine/files/Files.h"
#include "match3/board/GameCore.h"

namespace fs = std::filesystem;

std::string Match3ReplayUI::ReplayPath() { return Files::DataFolder() + "/Match3Replays"; }

void Match3ReplayUI::Initialize() {
    _clearAll->SetCallback([this] { ClearAll(); });
    _saveCurrent->object->SetActive(GameCore::IsMatch3()); // the button is only shown, and saves nothing yet
    _closeBtn->SetCallback([this] { CloseUI(); });
    PopulateList();
}

void Match3ReplayUI::PopulateList() {
    Reset();
    fs::create_directories(ReplayPath());
    std::vector<std::string> names;
    for (auto& file : fs::directory_iterator(ReplayPath())) {
        std::string name = file.path().filename().string();
        if (name.ends_with(".txt")) name.resize(name.size() - 4);
        names.push_back(std::move(name));
    }
    std::ranges::sort(names);
    for (auto& name : names) {
        SceneObject& row = _slotTemplate->object->Copy(_slotTemplate->transform->Parent());
        row.SetActive(true);
        row.Need<Match3ReplaySlot>().Initialize(*this, name);
    }
}
void Match3ReplayUI::Reset() {
    _slotTemplate->object->SetActive(false);
    for (Transform* row : std::vector(_slotTemplate->transform->Parent()->Children()))
        if (row != _slotTemplate->transform) row->object->Destroy();
}
void Match3ReplayUI::ClearAll() {
    fs::remove_all(ReplayPath());
    Initialize();
}

void Match3ReplaySlot::Initialize(Match3ReplayUI& list, const std::string& replayId) {
    _play->SetLabel(replayId);
    _delete->SetCallback([&list, replayId] {
        fs::remove(Match3ReplayUI::ReplayPath() + "/" + replayId + ".txt");
        list.Initialize();
    });
}
