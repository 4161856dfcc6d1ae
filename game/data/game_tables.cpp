/*
 * Reads a cartridge's cache files, keeps them in memory and lays the changes of mods over single
 * rows. Each section has one file, read at construction or on first use, and rows are handed out
 * as pointers that keep their whole section alive. Binary data is read separately, by the span in
 * a row's payload or by file name. Merged rows are remembered until the content stamp changes.
 */
#include "game/data/game_tables.h"

#include "game/data/reading.h"

namespace tavrel {

namespace {

// Must stand in the order of the Section enum, since the section's number is used as index.
constexpr struct {
    Section section;
    const char* file;
} FILES[] = {
    {Section::SPECIES, RomCache::SPECIES},
    {Section::MOVES, RomCache::MOVES},
    {Section::TMHM_MOVES, RomCache::TMHM_MOVES},
    {Section::HAPPINESS_CHANGES, RomCache::HAPPINESS_CHANGES},
    {Section::NAME_INPUT_CHARS, RomCache::NAME_INPUT_CHARS},
    {Section::TEXT_BUFFERS, RomCache::TEXT_BUFFERS},
    {Section::INTRO_TEXT, RomCache::INTRO_TEXT},
    {Section::DEX_ORDERS, RomCache::DEX_ORDERS},
    {Section::ITEMS, RomCache::ITEMS},
    {Section::WORLD_TRADES, RomCache::WORLD_TRADES},
    {Section::TYPES, RomCache::TYPES},
    {Section::ABILITIES, RomCache::ABILITIES},
    {Section::TRAINERS, RomCache::TRAINERS},
    {Section::MATCHUPS, RomCache::MATCHUPS},
    {Section::MAPS, RomCache::WORLD_MAPS},
    {Section::SCRIPTS, RomCache::WORLD_SCRIPTS},
    {Section::STANDARD_SCRIPTS, RomCache::WORLD_STANDARD_SCRIPTS},
    {Section::TEXT, RomCache::WORLD_TEXT},
    {Section::MOVEMENTS, RomCache::WORLD_MOVEMENTS},
    {Section::COMMAND_QUEUES, RomCache::WORLD_COMMAND_QUEUES},
    {Section::TILESETS, RomCache::WORLD_TILESETS},
    {Section::ENCOUNTERS, RomCache::WORLD_ENCOUNTERS},
    {Section::PALETTES, RomCache::WORLD_PALETTES},
    {Section::ROOFS, RomCache::WORLD_ROOFS},
    {Section::ANIMATION_ASSETS, RomCache::WORLD_ANIMATION_ASSETS},
    {Section::SPRITES, RomCache::OVERWORLD_SPRITES},
    {Section::OVERWORLD_EFFECTS, RomCache::OVERWORLD_EFFECTS},
    {Section::PARTY_MENU_ICON_PALETTES, RomCache::PARTY_MENU_ICON_PALETTES},
    {Section::SPRITE_PALETTES, RomCache::OVERWORLD_SPRITE_PALETTES},
    {Section::MENUS, RomCache::WORLD_MENUS},
    {Section::MARTS, RomCache::WORLD_MARTS},
    {Section::FRUIT_TREES, RomCache::WORLD_FRUIT_TREES},
    {Section::SPAWNS, RomCache::WORLD_SPAWNS},
    {Section::PHONE, RomCache::WORLD_PHONE},
    {Section::AUDIO, RomCache::WORLD_AUDIO},
    {Section::BATTLE_ANIMS, RomCache::BATTLE_ANIMS},
    {Section::BATTLE_TOWER, RomCache::BATTLE_TOWER},
    {Section::PIC_ANIMS, RomCache::PIC_ANIMS},
};

constexpr bool every_section_has_its_file() {
    for (int i = 0; i < SECTION_COUNT; ++i) {
        if (FILES[i].section != static_cast<Section>(i)) {
            return false;
        }
    }
    // Too many entries fail here; with too few, the loop reads past the end, which a constant
    // expression does not allow. Either way the build stops.
    return std::size(FILES) == SECTION_COUNT;
}
static_assert(every_section_has_its_file());

constexpr int PAYLOAD_SPAN = 2;

/// The part of a side file that a span names, or nothing where it does not fit.
ByteView part_of(const Bytes& all, const List& span) {
    // A missing number becomes -1. A span of 16 and 8 names the bytes 16 to 23, provided that the
    // file has at least 24.
    const std::int64_t offset = int_at(span, 0, -1);
    const std::int64_t length = int_at(span, 1, -1);
    if (span.size() != PAYLOAD_SPAN || !fits(offset, length, all.size())) {
        return {};
    }
    return ByteView(all).subspan(static_cast<std::size_t>(offset),
                                 static_cast<std::size_t>(length));
}

} // namespace

// One empty record for all, never null, so that callers can read from a missing row without a
// test.
const SharedRecord& no_row() {
    static const SharedRecord NONE = std::make_shared<const Record>();
    return NONE;
}

GameTables::GameTables(RomCache cache, Record manifest)
    : cache_(std::move(cache)), manifest_(std::move(manifest)) {
    // Loads the sections from the enum's start up to MATCHUPS at once; those after it wait for
    // their first use. Moving a section across that border changes when its file is read.
    for (int i = 0; i <= static_cast<int>(Section::MATCHUPS); ++i) {
        value(static_cast<Section>(i));
    }
}

const Value& GameTables::value(Section section) const {
    const int number = static_cast<int>(section);
    std::shared_ptr<const Value>& kept = sections_[number];
    if (!kept) {
        // A file that cannot be read leaves an empty Value, which is kept like any other, so the
        // disk is not asked again.
        kept = std::make_shared<const Value>(take(section));
    }
    return *kept;
}

Value GameTables::take(Section section) const {
    return cache_.read_json(FILES[static_cast<int>(section)].file).value_or(Value());
}

// A row that is there but empty is treated like one that is missing.
SharedRecord GameTables::row(Section section, std::int64_t index) const {
    const Record& found = record_at(list(section), index);
    return found.empty() ? no_row() : share(section, found);
}

// Shares ownership of the whole section but points at the inner record, so nothing is copied. The
// section must be loaded already, and inner must lie inside it.
SharedRecord GameTables::share(Section section, const Record& inner) const {
    return SharedRecord(sections_[static_cast<int>(section)], &inner);
}

ByteView GameTables::bytes(Section section, const Record& row) const {
    const int number = static_cast<int>(section);
    const Value* span = row.if_contains("payload");
    if (span == nullptr) {
        return {};
    }
    // Only a row with a payload gets this far, so the side file is not read for sections that
    // never need it. The view returned points into the kept bytes.
    if (!blobs_[number]) {
        blobs_[number] = cache_.read_blob(FILES[number].file);
    }
    return part_of(*blobs_[number], as_list(*span));
}

const SharedBytes& GameTables::file(const std::string& name) const {
    SharedBytes& kept = files_[name];
    if (!kept) {
        // The namespace is spelled out because the member share() would hide the free function.
        kept = tavrel::share(cache_.read_indices(name));
    }
    return kept;
}

const SharedBytes& GameTables::file(NumberedName name, int number) const {
    // Drawing asks in every frame: no name is made once the file is there.
    SharedBytes& kept = numbered_files_[name][number];
    if (!kept) {
        kept = tavrel::share(cache_.read_indices(name(number)));
    }
    return kept;
}

// The count tells two overlays apart even if both stand at the same revision.
void GameTables::set_content(std::shared_ptr<Gen2ContentOverlay> overlay) {
    content_ = std::move(overlay);
    ++overlays_seen_;
}

void GameTables::set_texts(std::shared_ptr<Gen2TextOverlay> overlay) {
    texts_ = std::move(overlay);
    ++overlays_seen_;
}

std::pair<int, std::int64_t> GameTables::text_stamp() const {
    return {overlays_seen_, texts_ ? texts_->revision() : 0};
}

// Gives back base itself, the same pointer, where no mod changes the row; overlaid_check() relies
// on that.
SharedRecord GameTables::overlaid(ContentKind kind, std::int64_t number,
                                  const SharedRecord& base) const {
    if (number < 0 || !has_content()) {
        return base;
    }
    // Any change of the stamp empties the whole store, as there is no telling which rows it
    // concerns.
    if (const auto stamp = content_stamp(); stamp != merged_stamp_) {
        merged_.clear();
        merged_stamp_ = stamp;
    }
    const std::pair key(kind, number);
    // A kept row counts only for the base it was made from. The entry holds on to that base, so
    // its address cannot pass to another record meanwhile.
    if (const auto found = merged_.find(key);
        found != merged_.end() && found->second.base == base) {
        return found->second.row;
    }
    SharedRecord row = content_->resolve(kind, number, base);
    // Unchanged rows are not stored and are resolved again at each call.
    if (row != base) {
        merged_[key] = {base, row};
    }
    return row;
}

// Numbers start at 1 and the list at 0: number 25 is the row at index 24.
SharedRecord GameTables::numbered(ContentKind kind, Section section, std::int64_t number) const {
    return overlaid(kind, number, row(section, number - 1));
}

} // namespace tavrel
