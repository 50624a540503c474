#pragma once
#include "devconsole/AdmTab.h"

// Where reports go, and what came of the last ones.
class StatsAdm {
public:
    void GuiAnalytics(App& app);

private:
    StringField analyticsUrlField{"analyticsUrl:", 100};
};

// The one running A/B test.
namespace AbTestAdm {
void GuiAbTests(App& app);
}
