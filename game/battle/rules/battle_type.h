#pragma once

namespace tavrel::BattleType {

// What sort of battle the world asks for, by the cartridges' numbers.

inline constexpr int NORMAL = 0;
inline constexpr int CANLOSE = 1;
inline constexpr int DEBUG = 2;
inline constexpr int TUTORIAL = 3;
inline constexpr int FISH = 4;
inline constexpr int ROAMING = 5;
inline constexpr int CONTEST = 6;
inline constexpr int FORCESHINY = 7;
inline constexpr int TREE = 8;
inline constexpr int TRAP = 9;
inline constexpr int FORCEITEM = 10;
inline constexpr int THYRWEN = 11;
inline constexpr int HALDRITH = 12;
inline constexpr int SAFARI = 13;

bool always_escapes(int type);
bool never_escapes(int type);

} // namespace tavrel::BattleType
