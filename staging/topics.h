#pragma once

#include <span>

#include "staging/situation.h"

/// The situations by topic, each in a file of that name.
namespace tavrel::staging {

std::span<const Situation> on_the_map();
std::span<const Situation> field_moves();
std::span<const Situation> start_menu();
std::span<const Situation> services();
std::span<const Situation> events();
std::span<const Situation> minigames();
std::span<const Situation> battles();

} // namespace tavrel::staging
