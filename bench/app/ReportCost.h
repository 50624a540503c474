#pragma once

// Measures how long it takes to record one report for both services. Returns true if this takes less than twice as long as only
// writing the same four files.
bool ShowReportCost();
