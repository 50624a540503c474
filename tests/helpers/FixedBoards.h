#pragma once
#include "tests/helpers/ContentFolder.h"

// Gives the campaign's first levels the same board at each try. Without this, boards depend on the clock, and therefore on how fast a game
// server replies, so that each playthrough with a server would be different.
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
