#pragma once
#include "engine/scene/Component.h"
#include "ui/adm/AdmServices.h"

// Throws in one frame out of 61, to test how such errors appear in the reports.
struct CrashlyticsTester : Component {
    int updatesBeforeException = 0;
    void OnUpdate() override;
};

// The third-party libraries in the developer console. It also shows which of them this build lacks.
struct OutsideAdm : AdmOutsideServices {
    bool IsAvailable() const override { return true; }
    AdmSection CreateFirebase(App& app) override;
    AdmSection CreateInstantGames(App& app) override;
    UITaskRef CreateFacebookLoginReward(App& app, int coins) override;
};
