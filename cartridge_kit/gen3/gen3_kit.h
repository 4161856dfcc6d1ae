#pragma once

#include <functional>
#include <map>
#include <set>
#include <string>
#include <string_view>

#include "cartridge_kit/kit_cartridge.h"
#include "game/gen3/layout/layout_profile.h"

namespace tavrel {

/// A cartridge of the third generation in the making. Its writers work as those of Gen2Kit, one for
/// each topic, from tables of their own.
///
/// The tables that a program looks for lie where every dump of the edition has them:
///
///     kit.place_table("move_names", std::move(names));
///
/// They have their full size and so just fit between each other. What they point to lies anywhere,
/// and equal things are stored once:
///
///     table.add_pointer(kit.text_label("It is a stone."));
class Gen3Kit : public KitCartridge {
public:
    explicit Gen3Kit(std::string_view id);

    Gen3Layout::LayoutProfile layout;

    bool is(Gen3Group group) const { return layout.group == group; }

    bool has_table(std::string_view name) const { return place_of(name) != Gen3Layout::ABSENT; }

    /// Puts a table in. So many bytes of the block lie ahead of the table's place.
    void place_table(const std::string& name, KitBlock block, int ahead = 0);
    void place_table(const std::string& name, Bytes bytes) {
        place_table(name, KitBlock(std::move(bytes)));
    }

    /// Puts in what others may share; equal bytes get the label of the first.
    std::string label_of(const std::string& topic, Bytes bytes);
    std::string text_label(std::string_view text) { return label_of("text", string(text)); }

    /// Puts in what goes by this name, unless it has been made already. Answers the name.
    std::string place_once(const std::string& name, const std::function<KitBlock()>& make);

    /// A name in a field of so many bytes, its end among them.
    void add_name(KitBlock& block, std::string_view name, std::size_t length);

private:
    int place_of(std::string_view table) const;

    std::map<std::string, int, std::less<>> places_; ///< as the layout knows them
    std::map<Bytes, std::string> shared_;
    std::set<std::string> made_;
};

/// The whole cartridge: all topics in their order.
ComposedCartridge compose_gen3(std::string_view id);

// The topics, each in the file that bears its name.
namespace Gen3Topics {
using Function = void(Gen3Kit&);
Function write_header, write_types, write_moves, write_abilities, write_items, write_species,
    write_pictures, write_trainers, write_objects, write_berries, write_movements, write_effects,
    write_weather, write_world, write_wild, write_standard_scripts;
} // namespace Gen3Topics

} // namespace tavrel
