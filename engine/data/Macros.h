// FLUME_EACH(f, a, b, c) writes f(a) f(b) f(c); up to some hundreds of arguments.
#pragma once

#define FLUME_JOIN(a, b) FLUME_JOIN_(a, b)
#define FLUME_JOIN_(a, b) a##b

#define FLUME_SCAN(...) FLUME_SCAN4(FLUME_SCAN4(FLUME_SCAN4(FLUME_SCAN4(__VA_ARGS__))))
#define FLUME_SCAN4(...) FLUME_SCAN3(FLUME_SCAN3(FLUME_SCAN3(FLUME_SCAN3(__VA_ARGS__))))
#define FLUME_SCAN3(...) FLUME_SCAN2(FLUME_SCAN2(FLUME_SCAN2(FLUME_SCAN2(__VA_ARGS__))))
#define FLUME_SCAN2(...) FLUME_SCAN1(FLUME_SCAN1(FLUME_SCAN1(FLUME_SCAN1(__VA_ARGS__))))
#define FLUME_SCAN1(...) __VA_ARGS__

#define FLUME_PARENTHESES ()
#define FLUME_EACH(f, ...) __VA_OPT__(FLUME_SCAN(FLUME_EACH_STEP(f, __VA_ARGS__)))
#define FLUME_EACH_STEP(f, first, ...) f(first) __VA_OPT__(FLUME_EACH_AGAIN FLUME_PARENTHESES(f, __VA_ARGS__))
#define FLUME_EACH_AGAIN() FLUME_EACH_STEP

// FLUME_IF_PAIR((a, b), x, y) is x; FLUME_IF_PAIR(a, x, y) is y.
#define FLUME_IF_PAIR(entry, yes, no) FLUME_THIRD(FLUME_PAIR_MARK entry, yes, no, ~)
#define FLUME_PAIR_MARK(...) ~, ~
#define FLUME_THIRD(...) FLUME_THIRD_(__VA_ARGS__)
#define FLUME_THIRD_(a, b, c, ...) c
