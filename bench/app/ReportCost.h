#pragma once

// Compares the time for recording one report for both services with the time for only writing the same four files. Returns
// whether the report takes less than twice as long.
bool ShowReportCost();
