#pragma once

/// The week begins on Sunday, day 0. Midnights are counted round and round besides.
namespace tavrel::Calendar {

inline constexpr int DAYS_PER_WEEK = 7, FRIDAY = 5;
inline constexpr int CUR_DAY_WRAP = 140;

} // namespace tavrel::Calendar
