#include "engine/draw/RichText.h"
#include "engine/EngineLog.h"
#include "engine/NumberText.h"

namespace {

struct Reader {
    std::vector<TextRun> runs;
    std::vector<Color> colors;
    std::vector<float> sizes;

    void Add(std::string_view text) {
        if (text.empty()) return;
        auto top = [](auto& stack) { return stack.empty() ? std::nullopt : std::optional(stack.back()); };
        runs.push_back({std::string(text), top(colors), top(sizes), {}});
    }

    // Applies what was written between "<" and ">". Returns false if that isn't a tag.
    bool Tag(std::string_view tag) {
        auto value = [&](std::string_view name) -> std::optional<std::string_view> {
            if (!tag.starts_with(name)) return std::nullopt;
            std::string_view rest = tag.substr(name.size());
            if (rest.starts_with('"') && rest.find('"', 1) != std::string_view::npos) return rest.substr(1, rest.find('"', 1) - 1);
            return rest;
        };
        if (tag == "/color") return colors.empty() ? false : (colors.pop_back(), true);
        if (tag == "/size") return sizes.empty() ? false : (sizes.pop_back(), true);
        if (auto name = value("color=")) {
            try {
                colors.push_back(Color::Parse(*name));
                return true;
            } catch (const ArgumentError&) {
                return false;
            }
        }
        if (auto number = value("size=")) {
            float size = 0;
            if (!NumberText::Read(*number, size)) return false;
            sizes.push_back(size);
            return true;
        }
        if (auto name = value("sprite=")) {
            SpriteRef sprite(Sprite::Find(*name));
            if (!sprite) EngineLog::Write(LogLevel::error, "Label", "Can't find sprite in text: " + std::string(*name));
            Add(" ");
            if (!runs.empty() && runs.back().text == " ") runs.back().sprite = sprite;
            return true;
        }
        return false;
    }
};

}

std::vector<TextRun> ParseRichText(std::string_view text) {
    Reader reader;
    size_t from = 0;
    for (size_t at = 0; (at = text.find('<', at)) != std::string_view::npos;) {
        size_t end = text.find('>', at);
        if (end == std::string_view::npos) break;
        std::string_view before = text.substr(from, at - from);
        Reader tried = reader;
        tried.Add(before);
        if (tried.Tag(text.substr(at + 1, end - at - 1))) {
            reader = std::move(tried);
            from = at = end + 1;
        } else {
            ++at;
        }
    }
    reader.Add(text.substr(from));
    return std::move(reader.runs);
}
