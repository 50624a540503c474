#pragma once
#include "devconsole/AdmTab.h"

// Shows and changes where reports are sent, and shows the result of the last attempt.
class StatsAdm {
public:
    void GuiAnalytics(App& app);

private:
    StringField analyticsUrlField{"analyticsUrl:", 100};
};

// Shows the A/B test that is running.
namespace AbTestAdm {
void GuiAbTests(App& app);
}
