#pragma once
#include "engine/scene/Component.h"
#include "match3/board/GameCore.h"
#include "ui/Feature.h"

// Holds the level for a screen that is filled with sample data (see Feature.h). The level is destroyed together with that screen,
// because there can be only one level at a time.
struct SampleLevel : Component, BoardPlayer {
    std::optional<GameCore> core;
    int CampaignProgress() const override { return 11; }
};

Samples Match3Samples();
