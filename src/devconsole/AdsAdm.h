#pragma once
#include "ui/adm/AdmServices.h"

// What the provider of adverts has ready.
namespace AdsAdm {
void AdmGui(App& app, const HideAdm& hideAdm, UITaskManager& taskManager);
}
