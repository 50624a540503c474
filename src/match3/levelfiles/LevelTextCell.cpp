#include <fmt/format.h>
#include "foundation/text/TextParser.h"
#include "match3/levelfiles/LevelText.h"
#include "match3/pieces/LayerRow.h"

// This part of LevelText reads the text of a single cell, such as "Y+ICE1".

std::optional<ChipColor> LevelText::ColorOf(char letter) {
    const size_t index = LevelText::colorLetters.find(letter);
    return index == std::string_view::npos ? std::nullopt : std::optional(static_cast<ChipColor>(index));
}

namespace {

// The parts of a name with a level, a colour or the sign for "mirrored": "COGWHEEL2", "FOXMOVE:R", "BLOCK1m".
struct NameText {
    std::string_view name;
    int level = 0;
    bool hasLevel = false, mirror = false;
    std::optional<char> color;
};
NameText SplitName(std::string_view text) {
    NameText parts;
    if (const size_t colon = text.find(':'); colon != std::string_view::npos) {
        if (text.size() != colon + 2) throw Error(fmt::format("\"{}\": write one letter after the colon; {}", text, LevelText::colorNames));
        parts.color = text[colon + 1];
        text = text.substr(0, colon);
    }
    if (text.size() > 2 && text.back() == 'm' && std::isdigit(static_cast<unsigned char>(text[text.size() - 2]))) {
        parts.mirror = true;
        text.remove_suffix(1);
    }
    size_t end = text.size();
    while (end > 0 && std::isdigit(static_cast<unsigned char>(text[end - 1]))) --end;
    if (end < text.size()) {
        auto level = TextParser::Int(text.substr(end));
        if (!level) throw Error(fmt::format("\"{}\": such a level doesn't exist", text));
        parts.level = *level;
        parts.hasLevel = true;
    }
    parts.name = text.substr(0, end);
    return parts;
}
std::string CoverNames() {
    std::string names;
    for (auto& type : EnumRows<ModifierType>())
        if (FindCover(type.name)) names += " " + std::string(type.name);
    return names;
}
ChipColor NeedColor(const NameText& parts, bool anyAllowed) {
    if (!parts.color) throw Error(fmt::format("{} needs a colour, like {}:R", parts.name, parts.name));
    if (anyAllowed && *parts.color == '?') return ChipColor::NONE;
    auto color = LevelText::ColorOf(*parts.color);
    if (!color) throw Error(fmt::format("'{}' is no colour; {}", *parts.color, LevelText::colorNames));
    return *color;
}

void ReadPiece(std::string_view part, LevelText::CellText& cell) {
    if (part == "?") return;
    if (const auto color = part.size() == 1 ? LevelText::ColorOf(part[0]) : std::nullopt) {
        cell.type = ChipTypeStruct{EnumName(*color)};
        return;
    }
    const NameText parts = SplitName(part);
    const LayerRow* row = FindPiece(parts.name);
    if (!row) throw Error(fmt::format("\"{}\" is no piece; docs/levels.md lists them", part));
    if (row->IsColoured()) { // the level's record stores such a piece as a layer on a plain one
        ModifierTypeStruct layer{.Type = EnumValue<ModifierType>(row->piece).value()};
        const ChipColor color = NeedColor(parts, true);
        if (row->kind == LayerKind::SURPRIZE) layer.Color = color;
        else if (color != ChipColor::NONE) cell.type = ChipTypeStruct{EnumName(color)};
        cell.layers.push_back(layer);
    } else {
        cell.type = ChipTypeStruct{std::string(parts.name), parts.level};
        if (row->kind == LayerKind::BOX || parts.color) cell.type->Color = NeedColor(parts, false);
    }
}
void ReadCover(std::string_view part, LevelText::CellText& cell) {
    const NameText parts = SplitName(part);
    const LayerRow* row = FindCover(parts.name);
    if (!row) throw Error(fmt::format("there is no cover \"{}\"; covers are{}", part, CoverNames()));
    ModifierTypeStruct layer{.Type = EnumValue<ModifierType>(row->cover).value(), .Level = parts.level};
    if (row->kind == LayerKind::BOX) layer.Color = NeedColor(parts, false);
    if (parts.mirror) layer.Mirror = true;
    if (!parts.hasLevel && row->kind != LayerKind::IVY) throw Error(fmt::format("{} needs a level, like {}1", parts.name, parts.name));
    cell.layers.push_back(layer);
}

}

LevelText::CellText LevelText::ParseCell(std::string_view text) {
    if (text == "#") return {.isCell = false};
    if (text == "~") return {.isCell = false, .isWater = true};
    if (text == ".") throw Error("a cell can't start empty; ? is any colour, # a hole");
    CellText cell;
    size_t plus = text.find('+');
    ReadPiece(text.substr(0, plus), cell);
    while (plus != std::string_view::npos) {
        text.remove_prefix(plus + 1);
        plus = text.find('+');
        ReadCover(text.substr(0, plus), cell);
    }
    return cell;
}
