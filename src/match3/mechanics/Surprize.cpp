#include "match3/board/GameCore.h"
#include "match3/moves/DestroyProcesses.h"
#include "match3/pieces/LogicFactory.h"

// A sack, named "surprize" in the code, matches like a piece of its colour. Its content is drawn at random when it opens.
class ChipModelSurprize : public ChipModelColor {
public:
    using ChipModelColor::ChipModelColor;
    HitResultType CheckHit(const HitReason& reason) override {
        return IsMergePoint(reason) ? HitResultType::Destroyed : HitResultType::Hitted;
    }
    void OnHit(const HitReason& reason) override { Open(reason); }
    void OnDestroy(const HitReason& reason) override { Open(reason); }
    void OnRemovedFromChip() override {} // doesn't clear the piece's colour, which is now that of the content

private:
    // Whether the sack is hit by a match that makes a bonus in the sack's cell. The bonus replaces the sack's content.
    bool IsMergePoint(const HitReason& reason) const;
    void Open(const HitReason& reason);
};
LAYER_CLASS(ChipModelSurprize)

namespace {

// Creates the layers of a sack's content, the lowest first. A cover gets a piece of a random colour below it. Returns no layers
// for the kinds that a sack can't contain: locks, ivy, arrow marks, keys and sacks.
std::vector<ChipModelBase*> GetModelsFromType(GameCore& core, Chip& chip, const ChipTypeStruct& type) {
    std::vector<ChipModelBase*> models;
    auto color = [&] { return core.ChipGeneratorManager.GetRandomSimpleColor(); };
    auto add = [&](LayerKind kind, ChipColor itsColor = ChipColor::NONE) {
        models.push_back(&LogicFactory::MakeModel(chip, kind, {.color = itsColor, .level = LogicFactory::LevelOf(type)}));
    };
    const std::string_view name = type.Type == "STONE_WITH_CHIP" ? "STONE" : std::string_view(type.Type);
    const LayerRow* cover = type.Type == "STONE" ? nullptr : FindCover(name);
    const LayerRow* piece = cover ? nullptr : FindPiece(name);
    for (LayerKind kind : {LayerKind::LOCK, LayerKind::IVY, LayerKind::ARROW, LayerKind::LOCKKEY, LayerKind::SURPRIZE})
        if ((cover && cover->kind == kind) || (piece && piece->kind == kind)) return models;
    if (auto plain = EnumValue<ChipColor>(name); plain && *plain != ChipColor::NONE) {
        add(LayerKind::COLOR, *plain);
    } else if (cover) {
        add(LayerKind::COLOR, color());
        add(cover->kind, cover->kind == LayerKind::BOX ? color() : ChipColor::NONE);
    } else if (piece) {
        const bool isColoured = piece->IsColoured() || piece->kind == LayerKind::BOX;
        add(piece->kind, isColoured ? color() : ChipColor::NONE);
    }
    return models;
}

class DestroySurprizeChipModel_LogicProcess : public LogicProcessTimedBase {
public:
    DestroySurprizeChipModel_LogicProcess(GameCore& core, ChipModelSurprize& sack, bool createChip)
        : LogicProcessTimedBase(core, 0.4f),
          sack(sack),
          chip(sack.rootChip) {
        core.LevelTasksProgress.OnChipModelDestroyed(sack);
        if (createChip) content = GetModelsFromType(core, chip, core.ChipGeneratorManager.GetRandomSurprizeType());
        if (content.empty()) { // no new piece: a match makes a bonus here, or the sack was empty
            core.Start<DestroyChip_LogicProcess>(core.Grid.GetCell(chip.Pos));
            return;
        }
        chip.AddModelsAt(content, 0);
        sack.traits = (sack.traits & ~(Trait::Fallable | Trait::Matchable)) | (content.back()->traits & Trait::Fallable);
        chip.UpdateTraits();
        chip.AddState(ChipState::PROTECTED_FROM_HIT);
        if (std::ranges::none_of(content, [](auto* model) { return model->GetColor() != ChipColor::NONE; })) chip.Color = ChipColor::NONE;
    }
    void DoOnExit() override {
        if (content.empty()) return;
        chip.RemoveState(ChipState::PROTECTED_FROM_HIT);
        chip.RemoveModel(sack);
        chip.TopModel->OnBecameTopModel();
        core.MatchManager.RequestCheckWhenLanded(chip);
    }
    void Show(BoardViews& views) const override {
        views.Show({.kind = Visual::Kind::openSack, .chip = chip.number, .layer = sack.number, .to = chip.Pos, .isEmpty = content.empty()});
    }

private:
    ChipModelSurprize& sack;
    Chip& chip;
    std::vector<ChipModelBase*> content;
};

}

bool ChipModelSurprize::IsMergePoint(const HitReason& reason) const { return reason.MainCell && reason.MainCell->Pos == rootChip.Pos; }
void ChipModelSurprize::Open(const HitReason& reason) { Core().Start<DestroySurprizeChipModel_LogicProcess>(*this, !IsMergePoint(reason)); }
