#include "ui/screens/Templates.h"
#include "engine/EngineLog.h"
#include "engine/ui/Layout.h"
#include "engine/ui/ScrollView.h"

SceneObject& Templates::Load(std::string_view path) {
    if (SceneObject* found = Resources::LoadTemplate(path)) return *found;
    throw Error(fmt::format("Template resource not found: \"{}\"", path));
}

const Templates::Map& Templates::AllTemplatesMap() {
    if (allTemplatesMap) return *allTemplatesMap;
    Map& all = allTemplatesMap.emplace();
    auto add = [&](const std::string& name, const Ref<SceneObject>& found) {
        if (!all.try_emplace(name, found).second)
            EngineLog::Write(LogLevel::warning, "Templates", fmt::format("{} has two templates called {}", Describe(), name));
    };
    for (auto& own : templates)
        if (own) add(own->name, own);
    for (auto& list : subLists)
        for (auto& [name, found] : list->AllTemplatesMap()) add(name, found);
    return all;
}
SceneObject* Templates::GetTemplate(std::string_view name) {
    auto& all = AllTemplatesMap();
    auto found = all.find(name);
    return found == all.end() ? nullptr : found->second.get();
}
SceneObject& Templates::GetTemplateOrFail(std::string_view name) {
    if (SceneObject* found = GetTemplate(name)) return *found;
    throw InvalidOperationError(fmt::format("{} has no template called {}", Describe(), name));
}

bool TryToOpen(const std::function<void()>& open) {
    try {
        open();
        return true;
    } catch (const std::exception& error) {
        EngineLog::Write(LogLevel::error, "Templates", error.what());
        return false;
    }
}

void ScrollUtils::ScrollToChild(ScrollView& scrollView, const RectTransform* target) {
    if (!target) return;
    Layout::RebuildNow(scrollView.transform->Root().GetRectTransform());
    scrollView.StopMovement();
    auto place = [&](const Transform& t) { return scrollView.transform->LocalPoint(t.Position()); };
    scrollView.content->SetAnchoredPosition(place(*scrollView.content) - place(*target));
}
