#pragma once

namespace tavrel {

/// The nuts that the ball maker turns into balls.
struct Nutrelle {
    int item, ball;
};
inline constexpr Nutrelle NUTRELLES[] = {{85, 159}, {89, 160}, {92, 165}, {93, 164},
                                         {97, 161}, {99, 157}, {101, 166}};

constexpr bool is_nutrelle(int item) {
    for (const Nutrelle& nutrelle : NUTRELLES) {
        if (nutrelle.item == item) {
            return true;
        }
    }
    return false;
}

} // namespace tavrel
