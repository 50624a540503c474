#pragma once

// What one report to both services costs the game, beside the same four files alone. Is it less than twice as much?
bool ShowReportCost();
