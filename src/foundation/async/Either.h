#pragma once
#include <functional>
#include <string>
#include <utility>
#include <variant>
#include <fmt/format.h>
#include "engine/Errors.h"

// Stands for "no value": as the result of an Async that has none, or as the right side of an Either that only means "done".
struct Unit {
    static const Unit Default;
    friend constexpr bool operator==(Unit, Unit) { return true; }
};
inline constexpr Unit Unit::Default{};

// The side of an Either that a T is assigned to: 0 left, 1 right, -1 none. A side whose type is T itself is preferred to a side
// that T can be converted to. A text is never converted to a bool or number.
template<class T, class TL, class TR> consteval int EitherSide() {
    using Plain = std::remove_cvref_t<T>;
    constexpr bool isText = std::is_convertible_v<T, std::string_view>;
    if (std::is_same_v<Plain, TL>) return 0;
    if (std::is_same_v<Plain, TR>) return 1;
    if (std::is_convertible_v<T, TL> && !(isText && std::is_arithmetic_v<TL>)) return 0;
    if (std::is_convertible_v<T, TR> && !(isText && std::is_arithmetic_v<TR>)) return 1;
    return -1;
}

// Holds one of two values: by convention an error (left) or a result (right), so that an operation can return its error instead of
// throwing it.
//
//     Either<std::exception_ptr, Receipt> Buy(…);
//     Buy(…).MatchAction([](auto error) { … }, [](const Receipt& receipt) { … });
//
// By default it holds a default-constructed right value.
template<class TL, class TR> class Either {
public:
    Either() : value(std::in_place_index<1>) {}
    // A text literal is assigned to the text side, even if the other side is a bool.
    template<class T> requires(!std::is_same_v<std::remove_cvref_t<T>, Either> && EitherSide<T, TL, TR>() >= 0)
    Either(T&& side) : value(std::in_place_index<EitherSide<T, TL, TR>()>, std::forward<T>(side)) {}

    static Either Left(TL left) { return Either(std::in_place_index<0>, std::move(left)); }
    static Either Right(TR right) { return Either(std::in_place_index<1>, std::move(right)); }

    bool IsLeft() const { return value.index() == 0; }
    bool IsRight() const { return value.index() == 1; }
    const TL& GetLeft() const {
        if (!IsLeft()) throw InvalidOperationError("Cannot get left");
        return std::get<0>(value);
    }
    const TR& GetRight() const {
        if (!IsRight()) throw InvalidOperationError("Cannot get right");
        return std::get<1>(value);
    }

    template<class T, class LeftFunc, class RightFunc> T Match(LeftFunc&& leftFunc, RightFunc&& rightFunc) const {
        return IsLeft() ? T(leftFunc(std::get<0>(value))) : T(rightFunc(std::get<1>(value)));
    }
    template<class LeftFunc, class RightFunc> void MatchAction(LeftFunc&& leftFunc, RightFunc&& rightFunc) const {
        if (IsLeft()) leftFunc(std::get<0>(value));
        else rightFunc(std::get<1>(value));
    }
    template<class Map> auto MapLeft(Map&& map) const -> Either<std::invoke_result_t<Map, const TL&>, TR> {
        using Result = Either<std::invoke_result_t<Map, const TL&>, TR>;
        return IsLeft() ? Result::Left(map(std::get<0>(value))) : Result::Right(std::get<1>(value));
    }
    template<class Map> auto MapRight(Map&& map) const -> Either<TL, std::invoke_result_t<Map, const TR&>> {
        using Result = Either<TL, std::invoke_result_t<Map, const TR&>>;
        return IsLeft() ? Result::Left(std::get<0>(value)) : Result::Right(map(std::get<1>(value)));
    }
    // Copies the value to `left` or `right`, sets the other one to its type's default, and returns true for a right value.
    bool Result(TL& left, TR& right) const {
        left = IsLeft() ? std::get<0>(value) : TL{};
        right = IsRight() ? std::get<1>(value) : TR{};
        return IsRight();
    }
    friend bool operator==(const Either&, const Either&) = default;

    std::string ToString() const {
        return IsLeft() ? fmt::format("Either(left:{})", std::get<0>(value)) : fmt::format("Either(right:{})", std::get<1>(value));
    }

private:
    template<size_t I, class T> Either(std::in_place_index_t<I> side, T&& held) : value(side, std::forward<T>(held)) {}
    std::variant<TL, TR> value;
};
