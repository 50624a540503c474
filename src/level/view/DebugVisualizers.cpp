#include "level/view/DebugVisualizers.h"
#include "level/view/BoardView.h"
#include "level/view/Match3Utils.h"

static Label& AddText(Transform& parent, float z) {
    SceneObject& text = Templates::Load("Debug/StateVizualizer").Copy(&parent);
    text.transform->SetLocalPosition({0, 0, z});
    return text.Need<Label>();
}

void DebugCellInfoVisualizer::OnStarted() { Text = AddText(*transform, -14); }
void DebugCellInfoVisualizer::OnUpdate() {
    if (!Root || !Text) return;
    std::string states;
    if (Root->ContainsState(CellState::LOCK_FROM_FALL_IN_ME)) states += "Lin ";
    if (Root->ContainsState(CellState::LOCK_FROM_FALL_FROM_ME)) states += "Lfr";
    if (Root->HasSlowFallFromMeNow) states += "S!";
    Text->SetText(states);
}

void DebugChipVisualizer::OnStarted() {
    Text = AddText(*transform, -0.1f);
    Text->color = {0, 0, 0, 1};
}
void DebugChipVisualizer::OnUpdate() {
    if (!Root || !Text) return;
    static constexpr std::pair<ChipState, const char*> names[] = {
        {ChipState::BORNING, "B"},
        {ChipState::FALLING, "F"},
        {ChipState::FREEZED, "Fr"},
        {ChipState::SWAPING, "S"},
        {ChipState::PROTECTED_FROM_HIT, "P"},
    };
    std::string text = fmt::format(" {}:{}", Root->Pos.X, Root->Pos.Y);
    for (auto& [state, name] : names)
        if (Root->Is(state)) text += name;
    Text->SetText(text);
}

template<class Visualizer> static void Remove(SceneObject& board) {
    for (auto* text : board.GetAllInChildren<Visualizer>()) {
        if (text->Text) text->Text->object->Destroy();
        text->Root = nullptr;
        SceneObject::Destroy(*text);
    }
}
void BoardView::FollowDebugTexts() {
    for (Cell* cell : core->Grid.GetAllExistingCells()) {
        if (DebugCellVisualizer && !object->Find(fmt::format("cell {}:{}", cell->Pos.X, cell->Pos.Y))) {
            SceneObject& place = SceneObject::New(fmt::format("cell {}:{}", cell->Pos.X, cell->Pos.Y), transform);
            place.transform->SetLocalPosition(Match3Utils::GridToWorld(cell->Pos));
            place.Add<DebugCellInfoVisualizer>().Root = cell;
        }
        SceneObject* view = DebugChipVisualizer && cell->Chip ? ViewOf(*cell->Chip) : nullptr;
        if (view) view->GetOrAdd<::DebugChipVisualizer>().Root = cell->Chip;
    }
    if (!DebugCellVisualizer) Remove<DebugCellInfoVisualizer>(*object);
    if (!DebugChipVisualizer) Remove<::DebugChipVisualizer>(*object);
    hasDebugTexts = DebugCellVisualizer || DebugChipVisualizer;
}
