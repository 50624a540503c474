#pragma once
#include "match3/board/GameCore.h"

// Hits some cells in a wave that spreads from a centre, and lets no piece fall into these cells until the wave is over.
class ExplosionBase : public LogicProcessTimedBase {
public:
    void DoOnExit() override;

protected:
    struct Wave {
        HitReasonType type;
        Orientation walls = Orientation::BOTH;
        float delay = 0, delayByDistance = 0; // seconds
    };
    ExplosionBase(GameCore& core, float duration, Point pos, bool jam) : LogicProcessTimedBase(core, duration), pos(pos), jam(jam) {}
    void Explode(std::vector<Cell*> cells, const Wave& wave);

    const Point pos;
    const bool jam; // spreads jam even if there is none at `pos`
    std::vector<Cell*> affectedCells;
};

class ExplodeLine_LogicProcess : public ExplosionBase {
public:
    ExplodeLine_LogicProcess(GameCore& core, Point pos, Orientation dir, bool jam = false)
        : ExplosionBase(core, Constants::Timing_Explode_Line, pos, jam),
          dir(dir) {}
    void DoOnEnter() override;
    void Show(BoardViews& views) const override;
    int BusyFrames() const override { return 2 * DurationFrames(); }

private:
    const Orientation dir;
};

// Hits a square of 3 × 3 cells, or a disc.
class ExplodeBomb_LogicProcess : public ExplosionBase {
public:
    static constexpr float square = 0;
    ExplodeBomb_LogicProcess(GameCore& core, Point pos, float radius, const char* fx, bool jam = false,
                             HitReasonType type = HitReasonType::BombExplodeWave)
        : ExplosionBase(core, Constants::Timing_Explode_Rect, pos, jam),
          radius(radius),
          fx(fx),
          type(type) {}
    void DoOnEnter() override;
    void Show(BoardViews& views) const override;

private:
    const float radius;
    const char* fx;
    const HitReasonType type;
};

// Two rainbows swapped with each other: a slow wave over nearly the whole board.
class ExplodeBombDoubleLightning : public ExplosionBase {
public:
    ExplodeBombDoubleLightning(GameCore& core, Point pos, Point posSecond)
        : ExplosionBase(core, Constants::TimingDoubleRainbow, pos, false),
          isUpright(pos.X == posSecond.X) {}
    void DoOnEnter() override;
    void Show(BoardViews& views) const override;

private:
    const bool isUpright; // one rainbow was above the other
};

namespace BonusHelper {
constexpr Orientation GetLineDirection(BonusType line) {
    return line == BonusType::LINE_H ? Orientation::HORIZONTAL : Orientation::VERTICAL;
}
// Returns the process in which a bonus of this type explodes at `pos`. The cell needn't contain the bonus, because a rocket may
// have carried it there. Returns null for a rainbow, which has no such process, and throws for a rocket.
LogicProcessBase* GetActivateBonusProcess(GameCore& core, BonusType type, Point pos, bool jam);
}
