#pragma once
#include "engine/scene/Component.h"
#include "match3/board/GameCore.h"
#include "ui/Feature.h"

// The level for a sample that needs one. It is destroyed with the sample's copy, because there is only one level at a time.
struct SampleLevel : Component, BoardPlayer {
    std::optional<GameCore> core;
    int CampaignProgress() const override { return 11; }
};

Samples Match3Samples();
