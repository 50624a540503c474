#include "engine/overlay/Overlay.h"
#include <SDL.h>
#include <imgui.h>
#include "engine/Clock.h"
#include "engine/EngineLog.h"
#include "engine/Loop.h"
#include "engine/draw/Painter.h"
#include "engine/draw/SceneDrawing.h"
#include "engine/draw/Screen.h"
#include "engine/motion/Tween.h"
#include "engine/scene/ComponentFields.h"
#include "engine/scene/World.h"

namespace Overlay {

static bool isOpen = false;
static Ref<SceneObject> chosen;
static std::unique_ptr<Texture> letters;

// ---- what the page shows

static void ShowNumbers() {
    SceneDrawing::Counts drawn = SceneDrawing::LastFrame();
    ImGui::Text("%.1f ms a frame (%.0f a second)", Clock::SmoothFrameTime() * 1000, Clock::SmoothFrameTime() > 0 ? 1 / Clock::SmoothFrameTime() : 0);
    ImGui::Text("%d draw calls, %d triangles", drawn.drawCalls, drawn.triangles);
    ImGui::Text("%d objects, %d tweens, %d tasks, %d waits", World::ObjectCount(), Tweens::ActiveCount(), Owner::RunningCount(), Loop::WaitCount());
    float speed = Clock::TimeScale();
    if (ImGui::SliderFloat("speed", &speed, 0, 5, "%.1f")) Clock::SetTimeScale(speed);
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

// Answers whether it was changed.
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
            if (changed) component.OnFieldsChanged();
        }
        ImGui::PopID();
    }
}

static void ShowPage() {
    ImGui::SetNextWindowPos({12, 12}, ImGuiCond_FirstUseEver);
    ImGui::SetNextWindowSize({460 * ImGui::GetIO().FontGlobalScale, ImGui::GetIO().DisplaySize.y - 24}, ImGuiCond_FirstUseEver);
    if (ImGui::Begin("Developer (F1)")) {
        ShowNumbers();
        ImGui::BeginChild("tree", {0, ImGui::GetContentRegionAvail().y * 0.5f}, true);
        for (Transform* root : std::vector(World::Roots())) ShowTree(*root->object);
        ImGui::EndChild();
        ImGui::BeginChild("fields", {0, 0}, true);
        if (chosen) ShowChosen(*chosen);
        ImGui::EndChild();
    }
    ImGui::End();
}

// ---- the library behind it

static void StartLibrary() {
    IMGUI_CHECKVERSION();
    ImGui::CreateContext();
    ImGui::GetIO().IniFilename = nullptr;
    ImGui::StyleColorsDark();
}

static const Texture& Letters() {
    if (!letters) {
        unsigned char* bytes = nullptr;
        int width = 0, height = 0;
        ImGui::GetIO().Fonts->GetTexDataAsRGBA32(&bytes, &width, &height);
        Pixels pixels(width, height);
        std::memcpy(pixels.bytes.data(), bytes, pixels.bytes.size());
        for (size_t i = 0; i < pixels.bytes.size(); i += 4) std::fill_n(&pixels.bytes[i], 3, pixels.bytes[i + 3]);      // white, multiplied
        letters = std::make_unique<Texture>(pixels);
    }
    return *letters;
}

static Vertex Corner(const ImDrawVert& v) {
    const ImU32 a = v.col >> IM_COL32_A_SHIFT & 255;
    auto part = [&](int shift) { return static_cast<uint8_t>((v.col >> shift & 255) * a / 255); };
    return {v.pos.x, v.pos.y, part(IM_COL32_R_SHIFT), part(IM_COL32_G_SHIFT), part(IM_COL32_B_SHIFT), static_cast<uint8_t>(a), v.uv.x, v.uv.y};
}

static void Paint(const ImDrawData& data) {
    Painter painter;
    std::vector<Vertex> corners;
    for (int i = 0; i < data.CmdListsCount; ++i) {
        const ImDrawList& list = *data.CmdLists[i];
        for (const ImDrawCmd& command : list.CmdBuffer) {
            corners.clear();
            for (unsigned int k = 0; k < command.ElemCount; ++k)
                corners.push_back(Corner(list.VtxBuffer[static_cast<int>(command.VtxOffset + list.IdxBuffer[static_cast<int>(command.IdxOffset + k)])]));
            const ImVec4& r = command.ClipRect;
            painter.PushClip({{{r.x, r.y}, {r.z, r.y}, {r.z, r.w}, {r.x, r.w}}, false});
            painter.Triangles(Letters(), corners);
            painter.PopClip();
        }
    }
    painter.Flush();
}

bool Hear(const SDL_Event& event) {
    if (event.type == SDL_KEYDOWN && event.key.keysym.sym == SDLK_F1 && !event.key.repeat) {
        if (!ImGui::GetCurrentContext()) StartLibrary();
        isOpen = !isOpen;
        return true;
    }
    if (!isOpen) return false;
    ImGuiIO& io = ImGui::GetIO();
    auto button = [](int number) { return number == SDL_BUTTON_LEFT ? 0 : number == SDL_BUTTON_RIGHT ? 1 : 2; };
    switch (event.type) {
    case SDL_MOUSEMOTION: {
        int width = 1, height = 1;
        if (SDL_Window* window = SDL_GetWindowFromID(event.motion.windowID)) SDL_GetWindowSize(window, &width, &height);
        Vec2 device = Screen::DeviceSize();
        io.MousePos = {static_cast<float>(event.motion.x) * device.x / static_cast<float>(width), static_cast<float>(event.motion.y) * device.y / static_cast<float>(height)};
        return io.WantCaptureMouse;
    }
    case SDL_MOUSEBUTTONDOWN: io.MouseDown[button(event.button.button)] = true; return io.WantCaptureMouse;
    case SDL_MOUSEBUTTONUP: io.MouseDown[button(event.button.button)] = false; return io.WantCaptureMouse;
    case SDL_MOUSEWHEEL: io.MouseWheel += event.wheel.preciseY; return io.WantCaptureMouse;
    }
    return false;
}

void Draw() {
    if (!isOpen) return;
    ImGuiIO& io = ImGui::GetIO();
    Letters();
    io.DisplaySize = {Screen::DeviceSize().x, Screen::DeviceSize().y};
    io.DeltaTime = std::max(Clock::RealFrameTime(), 1e-4f);
    io.FontGlobalScale = std::max(1.0f, Screen::PixelScale() * 1.3f);
    ImGui::NewFrame();
    ShowPage();
    ImGui::Render();
    Paint(*ImGui::GetDrawData());
}

}
