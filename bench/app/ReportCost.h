#pragma once

// Measures how long it takes to record one report for both analytics services, which writes four files. Returns true if this
// takes less than twice as long as writing only the files.
bool ShowReportCost();
