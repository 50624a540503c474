#pragma once
#include <string>

// Where content that doesn't ship with the game comes from. Developers may choose the other source on their machine; a file
// in the data folder remembers it.
class RemoteContentManager {
public:
    enum class Mode { prod, dev };

    explicit RemoteContentManager(const std::string& dataFolder) : modePath(dataFolder + "/content-source"), mode(ReadMode()) {}
    Mode GetMode() const { return mode; }
    void AdmSetMode(Mode newMode);
    const std::string& BaseAddress() const;             // empty: all there is ships with the game

private:
    Mode ReadMode() const;
    const std::string modePath;
    Mode mode;
};
