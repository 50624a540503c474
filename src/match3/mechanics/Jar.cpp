#include "match3/board/GameCore.h"
#include "match3/moves/DestroyProcesses.h"

// An empty jar takes the colour of the first match beside it; the next match of that colour breaks it.
class ChipModelJar : public ChipModelBase {
public:
    ChipModelJar(Chip& rootChip, const LayerRow& row, const LayerArgs& args) : ChipModelBase(rootChip, row, args) { SetColor(args.color); }
    ChipColor GetColor() const override { return color; }
    HitResultType CheckHit(const HitReason& reason) override;
    void OnHit(const HitReason& reason) override;
    void OnDestroy(const HitReason& reason) override;

private:
    void SetColor(ChipColor newColor);
    void Show(bool isRefused) const; // isRefused: the match has another colour than the jar
    ChipColor color = ChipColor::NONE;
};
LAYER_CLASS(ChipModelJar)

void ChipModelJar::SetColor(ChipColor newColor) {
    color = newColor;
    if (color == ChipColor::NONE) return;
    rootChip.Color = color;
    traits |= Trait::Tools; // tools can break a filled jar, but not an empty one
    rootChip.UpdateTraits();
}

HitResultType ChipModelJar::CheckHit(const HitReason& reason) {
    HitResultType result = HitResultType::None;
    if (reason.Type == HitReasonType::Neighbour) {
        if (reason.Color == color) result = HitResultType::Destroyed;
        else if (color == ChipColor::NONE) result = HitResultType::Hitted;
        else Show(true);
    } else if (color != ChipColor::NONE &&
               (reason.IsWave() || reason.Type == HitReasonType::TrickPick || reason.Type == HitReasonType::HitReasonPlane)) {
        result = HitResultType::Destroyed;
    }
    if (result == HitResultType::Destroyed) Core().PlaySound(BoardSound::breakJar);
    return result;
}

void ChipModelJar::OnHit(const HitReason& reason) {
    SetColor(reason.Color);
    Show(false);
}
void ChipModelJar::Show(bool isRefused) const {
    Core().PlaySound(isRefused ? BoardSound::wrongHitJar : BoardSound::hitJar);
    Core().Show({.kind = isRefused ? Visual::Kind::shake : Visual::Kind::squash, .chip = rootChip.number, .layer = number});
}
void ChipModelJar::OnDestroy(const HitReason&) { Core().Start<DestroyChipModel_LogicProcess>(*this); }
