#pragma once
#include "engine/scene/Component.h"
#include "ui/adm/AdmServices.h"

// Throws in one frame out of 61, to test how such errors appear in the reports.
struct CrashlyticsTester : Component {
    int updatesBeforeException = 0;
    void OnUpdate() override;
};

// The developer console's controls for third-party libraries. Those for instant games appear only if the game runs as one.
struct OutsideAdm : AdmOutsideServices {
    bool IsAvailable() const override { return true; }
    AdmSection CreateFirebase(App& app) override;
    AdmSection CreateInstantGames(App& app) override;
    UITaskRef CreateFacebookLoginReward(App& app, int coins) override;
};
