#pragma once

// Flicks through a leaderboard of 500 rows that were never shown before, then lets five boats sail home. Returns whether the slowest
// frame of each took less than 2 ms.
bool ShowCompetitions();
