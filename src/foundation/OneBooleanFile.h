#pragma once
#include <string>

// A switch for developers that outlives the program: it is on while an empty file stands at its path, in the data folder.
class OneBooleanFile {
public:
    explicit OneBooleanFile(std::string fullPath);      // looks for the file once
    bool Value() const { return value0; }
    void SetValue(bool value);                          // throws when the file can't be changed; the value then stays

private:
    std::string fullPath;
    bool value0;
};
