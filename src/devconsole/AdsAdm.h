#pragma once
#include "ui/adm/AdmServices.h"

// Shows which videos the advertising provider has ready, and plays them.
namespace AdsAdm {
void AdmGui(App& app, const HideAdm& hideAdm, UITaskManager& taskManager);
}
