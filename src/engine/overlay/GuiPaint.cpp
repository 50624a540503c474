#include "engine/overlay/GuiPaint.h"
#include <cmath>
#include <imgui.h>
#include <set>
#include "engine/Clock.h"
#include "engine/Device.h"
#include "engine/Errors.h"
#include "engine/draw/Painter.h"
#include "engine/draw/Screen.h"
#include "engine/files/Resources.h"

namespace GuiPaint {

static constexpr float letterSize = 13; // height of the letters at scale 1, in pixels
static std::map<int, ImFont*> fonts;    // fonts by their height in pixels
static std::set<int> wanted;
static std::unique_ptr<Texture> letters;

static void LoadLetters() {
    static const std::string file = Resources::LoadText("developer.ttf").value_or("");
    if (file.empty()) throw Error("The font of the developers' controls is missing: developer.ttf");
    // Latin with all accents, Russian, and a few signs.
    static constexpr ImWchar ranges[] = {0x20,   0x17F,  0x400,  0x45F,  0x490,  0x491,  0x2010, 0x2027, 0x2190, 0x2192,
                                         0x2212, 0x2212, 0x221E, 0x221E, 0x2713, 0x2713, 0xFFFD, 0xFFFD, 0};
    ImFontAtlas& atlas = *ImGui::GetIO().Fonts;
    atlas.Clear();
    fonts.clear();
    for (int height : wanted) {
        ImFontConfig config;
        config.FontDataOwnedByAtlas = false;
        config.OversampleH = 2;
        fonts[height] = atlas.AddFontFromMemoryTTF(const_cast<char*>(file.data()), static_cast<int>(file.size()),
                                                   static_cast<float>(height), &config, ranges);
    }
    atlas.Build();
    letters.reset();
}

static const Texture& Letters() {
    if (!letters) {
        unsigned char* bytes = nullptr;
        int width = 0, height = 0;
        ImGui::GetIO().Fonts->GetTexDataAsRGBA32(&bytes, &width, &height);
        Pixels pixels(width, height);
        std::memcpy(pixels.bytes.data(), bytes, pixels.bytes.size());
        // Makes the letters white. Colours are premultiplied by the opacity.
        for (size_t i = 0; i < pixels.bytes.size(); i += 4) std::fill_n(&pixels.bytes[i], 3, pixels.bytes[i + 3]);
        letters = std::make_unique<Texture>(pixels);
    }
    return *letters;
}

void StartPass() {
    if (!ImGui::GetCurrentContext()) {
        IMGUI_CHECKVERSION();
        ImGui::CreateContext();
        ImGui::GetIO().IniFilename = nullptr;
        ImGui::GetIO().BackendFlags |= ImGuiBackendFlags_RendererHasVtxOffset;
        ImGui::GetIO().SetClipboardTextFn = [](void*, const char* text) { Device::CopyToClipboard(text); };
        ImGui::GetIO().GetClipboardTextFn = [](void*) {
            static std::string text;
            return (text = Device::CopiedText()).c_str();
        };
        ImGui::StyleColorsDark();
        auto& colors = ImGui::GetStyle().Colors;
        colors[ImGuiCol_Text] = {0.92f, 0.94f, 0.97f, 1};
        colors[ImGuiCol_Button] = {0.24f, 0.27f, 0.34f, 1};
        colors[ImGuiCol_ButtonHovered] = {0.33f, 0.38f, 0.47f, 1};
        colors[ImGuiCol_ButtonActive] = {0.16f, 0.46f, 0.85f, 1};
        colors[ImGuiCol_ScrollbarBg] = {0, 0, 0, 0};
        wanted = {static_cast<int>(letterSize)};
    }
    if (wanted.size() != fonts.size()) LoadLetters();
    ImGuiIO& io = ImGui::GetIO();
    io.DisplaySize = {Screen::DeviceSize().x, Screen::DeviceSize().y};
    io.DeltaTime = std::max(Clock::RealFrameTime(), 1e-4f);
    ImGui::NewFrame();
}
void PushScale(float scale) {
    const int height = static_cast<int>(std::lround(letterSize * scale));
    wanted.insert(height);
    auto& [size, font] = *(fonts.contains(height) ? fonts.find(height) : fonts.begin());
    font->Scale = static_cast<float>(height) / static_cast<float>(size);
    ImGui::PushFont(font);
    ImGuiStyle& style = ImGui::GetStyle();
    style.FramePadding = {6 * scale, 4 * scale};
    style.ItemSpacing = style.ItemInnerSpacing = {4 * scale, 4 * scale};
    style.FrameRounding = style.ScrollbarRounding = 3 * scale;
    style.ScrollbarSize = 10 * scale;
}
void FinishPass() { ImGui::Render(); }

static Vertex Corner(const ImDrawVert& v) {
    const ImU32 a = v.col >> IM_COL32_A_SHIFT & 255;
    auto part = [&](int shift) { return static_cast<uint8_t>((v.col >> shift & 255) * a / 255); };
    return {v.pos.x, v.pos.y, part(IM_COL32_R_SHIFT), part(IM_COL32_G_SHIFT), part(IM_COL32_B_SHIFT), static_cast<uint8_t>(a),
            v.uv.x,  v.uv.y};
}

void Paint(Painter& painter) {
    if (!ImGui::GetCurrentContext()) return;
    std::vector<Vertex> corners;
    const ImDrawData& data = *ImGui::GetDrawData();
    for (int i = 0; i < data.CmdListsCount; ++i) {
        const ImDrawList& list = *data.CmdLists[i];
        for (const ImDrawCmd& command : list.CmdBuffer) {
            corners.clear();
            for (unsigned int k = 0; k < command.ElemCount; ++k)
                corners.push_back(
                    Corner(list.VtxBuffer[static_cast<int>(command.VtxOffset + list.IdxBuffer[static_cast<int>(command.IdxOffset + k)])]));
            const ImVec4& r = command.ClipRect;
            painter.PushClip({{{r.x, r.y}, {r.z, r.y}, {r.z, r.w}, {r.x, r.w}}, false});
            painter.Triangles(Letters(), corners);
            painter.PopClip();
        }
    }
}

void Forget() {
    if (!ImGui::GetCurrentContext()) return;
    ImGui::DestroyContext();
    letters.reset();
    fonts.clear();
}

}
