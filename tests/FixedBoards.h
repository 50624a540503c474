#pragma once
#include "tests/ContentFolder.h"

// Gives the campaign's first levels the same board at each try. Otherwise boards depend on the clock, and so on how fast a game server
// replies: no two playthroughs with a server would be the same.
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
