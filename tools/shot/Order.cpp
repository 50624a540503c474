#include "tools/shot/Order.h"
#include <charconv>
#include <cstdio>
#include <set>
#include <sstream>
#include "engine/Errors.h"

static std::vector<std::string> Split(const std::string& text, char sign) {
    std::vector<std::string> parts;
    std::stringstream stream(text);
    for (std::string part; std::getline(stream, part, sign);) parts.push_back(part);
    return parts;
}

static std::pair<int, int> ReadSize(const std::string& text) {
    int width = 0, height = 0, end = 0;
    if (std::sscanf(text.c_str(), "%dx%d%n", &width, &height, &end) != 2 || end != static_cast<int>(text.size()) || width < 16 ||
        height < 16 || width > 8192 || height > 8192)
        throw ArgumentError("--size needs sizes like 1920x1080, not " + text);
    return {width, height};
}

static float ReadMoment(const std::string& text) {
    float seconds = -1;
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), seconds);
    if (error != std::errc() || end != text.data() + text.size() || !(seconds >= 0 && seconds <= 600))
        throw ArgumentError("--at needs seconds from 0 to 600, like 0.5, not " + text);
    return seconds;
}

static float ReadDpi(const std::string& text) {
    int dpi = 0;
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), dpi);
    if (error != std::errc() || end != text.data() + text.size() || dpi < 40 || dpi > 1000)
        throw ArgumentError("--dpi needs a number from 40 to 1000, not " + text);
    return static_cast<float>(dpi);
}

Order Order::Read(int count, char** words) {
    Order order;
    for (int i = 1; i < count; ++i) {
        const std::string word = words[i];
        if (!word.starts_with("--")) {
            order.names.push_back(word);
            continue;
        }
        static const std::set<std::string> options{"--size", "--at", "--out", "--jump", "--server", "--store", "--dpi"};
        if (!options.contains(word)) throw ArgumentError("There is no option " + word);
        if (++i == count) throw ArgumentError(word + " needs a value");
        const std::string value = words[i];
        if (word == "--out") {
            order.out = value;
        } else if (word == "--server") {
            order.server = value;
        } else if (word == "--store") {
            order.store = value;
        } else if (word == "--jump") {
            order.jump = value;
        } else if (word == "--dpi") {
            order.dpi = ReadDpi(value);
        } else if (word == "--size") {
            order.sizes.clear();
            for (auto& size : Split(value, ',')) order.sizes.push_back(ReadSize(size));
        } else {
            order.moments.clear();
            for (auto& moment : Split(value, ',')) order.moments.push_back(ReadMoment(moment));
            std::ranges::sort(order.moments);
        }
    }
    if (!order.names.empty())
        if (auto lang = EnumValue<Lang>(order.names.back())) {
            order.lang = *lang;
            order.names.pop_back();
        }
    if (order.names.empty() || order.sizes.empty() || order.moments.empty()) throw ArgumentError("Say what to draw: ./run shot NAME …");
    return order;
}
