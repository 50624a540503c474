#pragma once
#include <string>

// A developer switch that is kept between runs: it is on while there is an empty file at its path, in the data folder.
class OneBooleanFile {
public:
    explicit OneBooleanFile(std::string fullPath); // checks only here whether the file exists
    bool Value() const { return value0; }
    void SetValue(bool value); // throws if the file can't be changed; the value then stays as it was

private:
    std::string fullPath;
    bool value0;
};
