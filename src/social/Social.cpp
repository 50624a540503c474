#include "social/PlayerInfoManagerImpl.h"
#include "ui/App.h"
#include "ui/Feature.h"

Feature SocialFeature() {
    return {.plugIn = [](App& app) { app.Plug<PlayerInfoManager>(std::make_shared<PlayerInfoManagerImpl>(app)); }};
}
