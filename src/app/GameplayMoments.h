#pragma once
#include "ui/services/Offers.h"
#include "ui/services/Reports.h"

// Nobody makes personal offers here, but the moments at which one could come are reported all the same.
class GameplayMoments : public DuvadeModule {
public:
    explicit GameplayMoments(StatsModule& stats) : stats(stats) {}
    void TrackGameplayMarker(const std::string& marker) override { stats.TrackGameplayMarker(marker); }

private:
    StatsModule& stats;
};
