/*
 * Builds a cartridge by running the topic writers one after another over a single kit, then
 * composing what they put in. The constructor takes the offsets of the tables from the layout, and
 * place_table looks them up. label_of and place_once remember what is stored through all the
 * topics, so a later topic can share the data of an earlier one.
 */
#include "cartridge_kit/gen3/gen3_kit.h"

#include "game/core/text.h"
#include "game/gen3/layout/layout_fields.h"

namespace tavrel {

namespace {

#define TOPIC(name) &Gen3Topics::write_##name

constexpr Gen3Topics::Function* TOPICS[] = {
    // What later ones call by name comes first.
    TOPIC(header),  TOPIC(types),   TOPIC(moves),     TOPIC(abilities),
    TOPIC(items),   TOPIC(species), TOPIC(pictures),  TOPIC(trainers),
    TOPIC(objects), TOPIC(berries), TOPIC(movements), TOPIC(effects),
    TOPIC(weather), TOPIC(world),   TOPIC(wild),      TOPIC(standard_scripts),
};

} // namespace

Gen3Kit::Gen3Kit(std::string_view id) : KitCartridge(id), layout(Gen3Layout::blank_profile(id)) {
    std::vector<LayoutField> fields = Gen3Layout::fields_of(layout);
    for (const LayoutField& field : fields) {
        places_[field.path] = field.known;
    }
    // The fields are moved away here, so places_ has to be filled first.
    use_layout(std::move(fields), layout.texts);
}

int Gen3Kit::place_of(std::string_view table) const {
    const auto place = places_.find(table);
    return place == places_.end() ? Gen3Layout::ABSENT : place->second;
}

void Gen3Kit::place_table(const std::string& name, KitBlock block, int ahead) {
    const int offset = place_of(name);
    if (offset == Gen3Layout::ABSENT) {
        complain(id() + " has no table called " + name + ".");
        return;
    }
    // The label skips the bytes ahead and the block starts that much earlier, so the table itself
    // lands on its offset: with 8 bytes ahead, the block begins at offset - 8.
    block.labels["@" + name] = static_cast<std::size_t>(ahead);
    place("table." + name, std::move(block),
          offset == NOT_SUPPLIED ? Place::anywhere() : Place::at(offset - ahead));
}

std::string Gen3Kit::label_of(const std::string& topic, Bytes bytes) {
    // The number is the size before the insertion, counted over all topics, so it grows with each
    // new entry and no two labels clash.
    const auto [known, is_new] =
        shared_.try_emplace(std::move(bytes), topic + "." + std::to_string(shared_.size()));
    if (is_new) {
        place(known->second, known->first);
    }
    return known->second;
}

std::string Gen3Kit::place_once(const std::string& name, const std::function<KitBlock()>& make) {
    // The name counts as made before make runs, so a make that asks for it again does not loop.
    if (made_.insert(name).second) {
        place(name, make());
    }
    return name;
}

void Gen3Kit::add_name(KitBlock& block, std::string_view name, std::size_t length) {
    const Bytes letters = string(name);
    if (letters.size() > length) {
        complain(format_text("\"%s\" has more than %zu letters.", std::string(name).c_str(),
                             length - 1));
    }
    block.add_field(letters, length, letters.back());
}

ComposedCartridge compose_gen3(std::string_view id) {
    Gen3Kit kit(id);
    for (Gen3Topics::Function* const write : TOPICS) {
        write(kit);
    }
    return kit.compose();
}

} // namespace tavrel
