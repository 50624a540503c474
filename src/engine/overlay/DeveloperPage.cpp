#include "engine/overlay/DeveloperPage.h"
#include <imgui.h>
#include "engine/Clock.h"
#include "engine/EngineLog.h"
#include "engine/Loop.h"
#include "engine/draw/SceneDrawing.h"
#include "engine/draw/Screen.h"
#include "engine/motion/Tween.h"
#include "engine/overlay/GuiPaint.h"
#include "engine/scene/ComponentFields.h"
#include "engine/scene/World.h"

namespace DeveloperPage {

static bool isOpen = false;
static Ref<SceneObject> chosen;
static Rect place;            // place of the page, in device pixels
static bool hasPopup = false; // whether a list or colour picker is open, also beside the page

// ---- what the page shows

static void ShowNumbers() {
    SceneDrawing::Counts drawn = SceneDrawing::LastFrame();
    ImGui::Text("%.1f ms per frame, %.0f frames per second", Clock::SmoothFrameTime() * 1000,
                Clock::SmoothFrameTime() > 0 ? 1 / Clock::SmoothFrameTime() : 0);
    ImGui::Text("%d draw calls, %d triangles", drawn.drawCalls, drawn.triangles);
    ImGui::Text("%d objects, %d tweens, %d tasks, %d waits", World::ObjectCount(), Tweens::ActiveCount(), Owner::RunningCount(),
                Loop::WaitCount());
    float speed = Clock::TimeScale();
    if (ImGui::SliderFloat("game speed", &speed, 0, 5, "%.1f", ImGuiSliderFlags_AlwaysClamp)) Clock::SetTimeScale(speed);
    if (EngineLog::ErrorCount()) ImGui::TextColored({1, 0.5f, 0.4f, 1}, "%d errors in the log", EngineLog::ErrorCount());
}

static void ShowTree(SceneObject& object) {
    auto& children = object.transform->Children();
    ImGuiTreeNodeFlags flags = ImGuiTreeNodeFlags_OpenOnArrow | ImGuiTreeNodeFlags_SpanAvailWidth;
    if (children.empty()) flags |= ImGuiTreeNodeFlags_Leaf;
    if (chosen == &object) flags |= ImGuiTreeNodeFlags_Selected;
    const bool isShown = object.IsActiveInTree();
    if (!isShown) ImGui::PushStyleColor(ImGuiCol_Text, ImGui::GetStyleColorVec4(ImGuiCol_TextDisabled));
    const bool isUnfolded = ImGui::TreeNodeEx(&object, flags, "%s", object.name.c_str());
    if (!isShown) ImGui::PopStyleColor();
    if (ImGui::IsItemClicked()) chosen = object;
    if (!isUnfolded) return;
    for (Transform* child : std::vector(children)) ShowTree(*child->object);
    ImGui::TreePop();
}

// Returns whether the field was changed.
static bool ShowField(const FieldAccess& field) {
    const std::string label(field.name);
    auto* numbers = static_cast<float*>(field.address);
    switch (field.kind) {
    case FieldAccess::Kind::boolean: return ImGui::Checkbox(label.c_str(), static_cast<bool*>(field.address));
    case FieldAccess::Kind::integer: return ImGui::DragInt(label.c_str(), static_cast<int*>(field.address));
    case FieldAccess::Kind::number: return ImGui::DragFloat(label.c_str(), numbers, 0.05f);
    case FieldAccess::Kind::vec2: return ImGui::DragFloat2(label.c_str(), numbers);
    case FieldAccess::Kind::vec3: return ImGui::DragFloat3(label.c_str(), numbers);
    case FieldAccess::Kind::color: return ImGui::ColorEdit4(label.c_str(), numbers);
    case FieldAccess::Kind::text: ImGui::LabelText(label.c_str(), "%s", static_cast<std::string*>(field.address)->c_str()); return false;
    case FieldAccess::Kind::other: return false;
    }
    return false;
}

static void NotifyOfChange(Component& component) { // an error must not leave the page half drawn
    try {
        component.OnFieldsChanged();
    } catch (...) {
        EngineLog::Error(component.Describe(), std::current_exception());
    }
}

static void ShowChosen(SceneObject& object) {
    ImGui::TextWrapped("%s", object.Path().c_str());
    bool isActive = object.IsActive();
    if (ImGui::Checkbox("active", &isActive)) object.SetActive(isActive);
    for (size_t i = 0; i < object.Components().size(); ++i) {
        Component& component = *object.Components()[i];
        ImGui::PushID(&component);
        if (ImGui::CollapsingHeader(std::string(component.Type().name).c_str(), ImGuiTreeNodeFlags_DefaultOpen)) {
            bool changed = false;
            component.Type().eachField(component, [&](const FieldAccess& field) { changed |= ShowField(field); });
            if (changed) NotifyOfChange(component);
        }
        ImGui::PopID();
    }
}

static void ShowPage(float scale) {
    ImGui::SetNextWindowPos({12, 12}, ImGuiCond_FirstUseEver);
    ImGui::SetNextWindowSize({460 * scale, ImGui::GetIO().DisplaySize.y - 24}, ImGuiCond_FirstUseEver);
    if (ImGui::Begin("Developer (F1)")) {
        ShowNumbers();
        ImGui::BeginChild("tree", {0, ImGui::GetContentRegionAvail().y * 0.5f}, true);
        for (Transform* root : std::vector(World::Roots())) ShowTree(*root->object);
        ImGui::EndChild();
        ImGui::BeginChild("fields", {0, 0}, true);
        if (chosen) ShowChosen(*chosen);
        ImGui::EndChild();
    }
    const ImVec2 at = ImGui::GetWindowPos(), size = ImGui::GetWindowSize();
    place = {at.x, at.y, size.x, size.y};
    hasPopup = ImGui::IsPopupOpen("", ImGuiPopupFlags_AnyPopupId | ImGuiPopupFlags_AnyPopupLevel);
    ImGui::End();
}

static Vec2 ToDevice(Vec2 point) { return {point.x * Screen::PixelScale(), Screen::DeviceSize().y - point.y * Screen::PixelScale()}; }
bool Contains(Vec2 point) { return isOpen && (hasPopup || place.Contains(ToDevice(point))); }

bool HandleKey(const PointerInput& input) {
    if (input.kind != PointerInput::press || input.text != "F1") return false;
    if (!input.repeats) isOpen = !isOpen;
    return true;
}
void Draw() {
    if (!isOpen) return;
    const float scale = std::max(1.0f, Screen::PixelScale() * 1.3f);
    GuiPaint::PushScale(scale);
    ShowPage(scale);
    ImGui::PopFont();
}

}
