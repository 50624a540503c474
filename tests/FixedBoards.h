#pragma once
#include "tests/ContentFolder.h"

// The campaign's first levels with the same board at each try. Else boards are drawn from the clock, and a game server answers sooner or
// later: no two ways against it would be the same.
struct FixedBoards {
    explicit FixedBoards(int levels, int seed) {
        for (int number = 1; number <= levels; ++number) {
            const std::string file = "levels/campaign/" + std::to_string(number) + ".level";
            const std::string text = Resources::LoadText(file).value();
            if (text.find("\nseed ") == std::string::npos) content.Write(file, text + "\nseed " + std::to_string(seed) + "\n");
        }
    }

private:
    ContentFolder content;
};
