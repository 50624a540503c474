#pragma once

// Compares the cost of one report to both services with writing the same four files alone. Returns whether it is less than twice as much.
bool ShowReportCost();
