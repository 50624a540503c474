#pragma once

// FOR_EACH(MACRO, context, a, b, …) → MACRO(context, a) MACRO(context, b) …, for up to 342 items.
#define FOR_EACH(macro, context, ...) __VA_OPT__(FOR_EACH_1(FOR_EACH_STEP(macro, context, __VA_ARGS__)))
#define FOR_EACH_STEP(macro, context, item, ...)                                                    \
    macro(context, item) __VA_OPT__(FOR_EACH_AGAIN FOR_EACH_LATER()()(macro, context, __VA_ARGS__))
#define FOR_EACH_AGAIN() FOR_EACH_STEP
#define FOR_EACH_LATER()
// The preprocessor expands a macro within itself only when it scans the text again. These macros cause 4 + 16 + 64 + 256 scans.
#define FOR_EACH_1(...) FOR_EACH_2(FOR_EACH_2(FOR_EACH_2(FOR_EACH_2(__VA_ARGS__))))
#define FOR_EACH_2(...) FOR_EACH_3(FOR_EACH_3(FOR_EACH_3(FOR_EACH_3(__VA_ARGS__))))
#define FOR_EACH_3(...) FOR_EACH_4(FOR_EACH_4(FOR_EACH_4(FOR_EACH_4(__VA_ARGS__))))
#define FOR_EACH_4(...) FOR_EACH_5(FOR_EACH_5(FOR_EACH_5(FOR_EACH_5(__VA_ARGS__))))
#define FOR_EACH_5(...) __VA_ARGS__

// IF_PAIR(item, yes, no) → yes if the item is written in brackets, like ("key", member), otherwise no.
#define IF_PAIR(item, yes, no) IF_PAIR_PICK(IF_PAIR_MARK item, yes, no, ~)
#define IF_PAIR_MARK(...) ~, ~
#define IF_PAIR_PICK(...) IF_PAIR_THIRD(__VA_ARGS__)
#define IF_PAIR_THIRD(a, b, c, ...) c
