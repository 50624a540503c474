#pragma once
#include "ui/adm/AdmServices.h"

// The libraries of others in the developers' console; those that this build lacks are grey there.
struct OutsideAdm : AdmOutsideServices {
    bool IsThere() const override { return true; }
    AdmSection CreateFirebase(App& app) override;
    AdmSection CreateInstantGames(App& app) override;
    UITaskRef CreateFacebookLoginReward(App& app, int coins) override;
};
