#pragma once

// Measures how long it takes to record one report for both services, and to write only the same four files. Returns whether the
// report takes less than twice as long.
bool ShowReportCost();
