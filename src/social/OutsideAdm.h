#pragma once
#include "engine/scene/Component.h"
#include "ui/adm/AdmServices.h"

// Fails in one frame of 61, to see what becomes of it in the reports.
struct CrashlyticsTester : Component {
    int updatesBeforeException = 0;
    void OnUpdate() override;
};

// The libraries of others in the developers' console; of those that this build lacks it says so.
struct OutsideAdm : AdmOutsideServices {
    bool IsThere() const override { return true; }
    AdmSection CreateFirebase(App& app) override;
    AdmSection CreateInstantGames(App& app) override;
    UITaskRef CreateFacebookLoginReward(App& app, int coins) override;
};
