#pragma once
#include <string>
#include <string_view>
#include "foundation/GameEnums.h"

// The key of a text as a name that the compiler checks. Its class says how many arguments the text takes:
//
//     title->SetText(TextId::bank_title.GetText());
//     TextId::start_match3_level_number.GetText(12);              // "Level 12"
//
// Just use the name: the build declares it if content/texts/texts.csv has such a key. "." and "-" become "_", and a "$1" at the end is
// left out. Each call looks the text up again, in the current language.
class TextId0;
class TextId1;
class TextId2;
class TextId3;

class TextId {
public:
    constexpr explicit TextId(const char* key) : key(key) {}
    explicit TextId(const std::string& key) : key(Keep(key)) {} // for a key that is only known at run time
    std::string Key() const { return key; }
    const std::string& GetRawText() const;

#define TEXT_ID(Type, name, key) static const Type name;
#include "TextIds.inc"
#undef TEXT_ID

protected:
    // Formats a number for a text in the current language: 2,5 in German, 2.5 in English.
    static std::string TextForm(double value);
    static std::string TextForm(float value);
    template<class T> requires std::is_integral_v<T> static std::string TextForm(T value) { return std::to_string(value); }
    static std::string TextForm(std::string_view value) { return std::string(value); }
    // Replaces {1} with the first value, then {2} with the second, also inside the first value.
    std::string Fill(std::initializer_list<std::string> values) const;

private:
    static const char* Keep(const std::string& key); // never frees the key, because there are a few hundred keys at most
    const char* key;
};

class TextId0 : public TextId {
public:
    using TextId::TextId;
    const std::string& GetText() const { return GetRawText(); }
};
class TextId1 : public TextId {
public:
    using TextId::TextId;
    template<class A> std::string GetText(const A& replace1) const { return Fill({TextForm(replace1)}); }
};
class TextId2 : public TextId {
public:
    using TextId::TextId;
    template<class A, class B> std::string GetText(const A& replace1, const B& replace2) const {
        return Fill({TextForm(replace1), TextForm(replace2)});
    }
};
class TextId3 : public TextId {
public:
    using TextId::TextId;
    template<class A, class B, class C> std::string GetText(const A& replace1, const B& replace2, const C& replace3) const {
        return Fill({TextForm(replace1), TextForm(replace2), TextForm(replace3)});
    }
};

// The keys in content/texts/old-names.csv as plain strings. No screen uses them now.
namespace OldTextId {
#include "OldTextIds.inc"
}
