#pragma once

// Flicks through a table of 500 rows that were never shown, and lets five boats sail home. Answers whether the slowest frame of each
// took less than 4 ms.
bool ShowCompetitions();
