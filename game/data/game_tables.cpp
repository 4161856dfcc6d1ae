#include "game/data/game_tables.h"

#include "game/data/reading.h"

namespace tavrel {

namespace {

constexpr const char* FILES[] = {
    RomCache::SPECIES,
    RomCache::MOVES,
    RomCache::TMHM_MOVES,
    RomCache::HAPPINESS_CHANGES,
    RomCache::NAME_INPUT_CHARS,
    RomCache::TEXT_BUFFERS,
    RomCache::INTRO_TEXT,
    RomCache::DEX_ORDERS,
    RomCache::ITEMS,
    RomCache::WORLD_TRADES,
    RomCache::TYPES,
    RomCache::ABILITIES,
    RomCache::TRAINERS,
    RomCache::MATCHUPS,
    RomCache::WORLD_MAPS,
    RomCache::WORLD_SCRIPTS,
    RomCache::WORLD_STANDARD_SCRIPTS,
    RomCache::WORLD_TEXT,
    RomCache::WORLD_MOVEMENTS,
    RomCache::WORLD_COMMAND_QUEUES,
    RomCache::WORLD_TILESETS,
    RomCache::WORLD_ENCOUNTERS,
    RomCache::WORLD_PALETTES,
    RomCache::WORLD_ROOFS,
    RomCache::WORLD_ANIMATION_ASSETS,
    RomCache::OVERWORLD_SPRITES,
    RomCache::OVERWORLD_EFFECTS,
    RomCache::PARTY_MENU_ICON_PALETTES,
    RomCache::OVERWORLD_SPRITE_PALETTES,
    RomCache::WORLD_MENUS,
    RomCache::WORLD_MARTS,
    RomCache::WORLD_FRUIT_TREES,
    RomCache::WORLD_SPAWNS,
    RomCache::WORLD_PHONE,
    RomCache::WORLD_AUDIO,
    RomCache::BATTLE_ANIMS,
    RomCache::BATTLE_TOWER,
    RomCache::PIC_ANIMS,
};
static_assert(std::size(FILES) == SECTION_COUNT);

constexpr int PAYLOAD_SPAN = 2;

/// The part of a side file that a span names, or nothing where it does not fit.
ByteView part_of(const Bytes& all, const List& span) {
    const std::int64_t offset = int_at(span, 0, -1);
    const std::int64_t length = int_at(span, 1, -1);
    if (span.size() != PAYLOAD_SPAN || !fits(offset, length, all.size())) {
        return {};
    }
    return ByteView(all).subspan(static_cast<std::size_t>(offset),
                                 static_cast<std::size_t>(length));
}

} // namespace

const SharedRecord& no_row() {
    static const SharedRecord NONE = std::make_shared<const Record>();
    return NONE;
}

GameTables::GameTables(RomCache cache, Record manifest)
    : cache_(std::move(cache)), manifest_(std::move(manifest)) {
    for (int i = 0; i <= static_cast<int>(Section::MATCHUPS); ++i) {
        value(static_cast<Section>(i));
    }
}

const Value& GameTables::value(Section section) const {
    const int number = static_cast<int>(section);
    std::shared_ptr<const Value>& kept = sections_[number];
    if (!kept) {
        kept = std::make_shared<const Value>(take(section));
    }
    return *kept;
}

Value GameTables::take(Section section) const {
    return cache_.read_json(FILES[static_cast<int>(section)]).value_or(Value());
}

SharedRecord GameTables::row(Section section, std::int64_t index) const {
    const Record& found = record_at(list(section), index);
    return found.empty() ? no_row() : share(section, found);
}

SharedRecord GameTables::share(Section section, const Record& inner) const {
    return SharedRecord(sections_[static_cast<int>(section)], &inner);
}

ByteView GameTables::bytes(Section section, const Record& row) const {
    const int number = static_cast<int>(section);
    const Value* span = row.if_contains("payload");
    if (span == nullptr) {
        return {};
    }
    if (!blobs_[number]) {
        blobs_[number] = cache_.read_blob(FILES[number]);
    }
    return part_of(*blobs_[number], as_list(*span));
}

const SharedBytes& GameTables::file(const std::string& name) const {
    SharedBytes& kept = files_[name];
    if (!kept) {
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

void GameTables::set_content(std::shared_ptr<Gen2ContentOverlay> overlay) {
    content_ = std::move(overlay);
    ++overlays_seen_;
}

std::pair<int, std::int64_t> GameTables::content_stamp() const {
    return {overlays_seen_, content_ ? content_->revision() : 0};
}

SharedRecord GameTables::overlaid(ContentKind kind, std::int64_t number,
                                  const SharedRecord& base) const {
    if (number < 0 || !has_content()) {
        return base;
    }
    if (const auto stamp = content_stamp(); stamp != merged_stamp_) {
        merged_.clear();
        merged_stamp_ = stamp;
    }
    const std::pair key(kind, number);
    if (const auto found = merged_.find(key);
        found != merged_.end() && found->second.base == base) {
        return found->second.row;
    }
    SharedRecord row = content_->resolve(kind, number, base);
    if (row != base) {
        merged_[key] = {base, row};
    }
    return row;
}

SharedRecord GameTables::numbered(ContentKind kind, Section section, std::int64_t number) const {
    return overlaid(kind, number, row(section, number - 1));
}

} // namespace tavrel
