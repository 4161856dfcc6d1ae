/*
 * Stores what was decoded from one dump as JSON sections with compressed byte files beside them,
 * either in a folder or in a Memory object. Rows refer to their bytes by [offset, length] spans
 * into the ".bin" file of the section. The manifest decides what the rest is worth: it is taken
 * back before the other files are deleted, and written with their lengths after they have been
 * flushed. One that was taken back keeps the old digest under "was_whole", which prepare(),
 * clear_one() and whole_sha1() look for.
 */
#include "game/import/cache/rom_cache.h"

#include <unistd.h>

#include <map>

#include "game/core/files/archive.h"
#include "game/core/files/compression.h"
#include "game/core/files/files.h"
#include "game/core/files/folder_lock.h"
#include "game/core/json.h"
#include "game/core/json_head.h"
#include "game/core/json_text.h"
#include "game/core/text.h"

namespace tavrel {

namespace fs = std::filesystem;

namespace {

constexpr const char* ROOT = "rom_cache";
constexpr std::size_t DIGEST_PREFIX = 8;

constexpr const char* BYTES_KEY = "bytes";
constexpr const char* PAYLOAD_KEY = "payload";

constexpr const char* FILES_KEY = "files";
constexpr const char* WAS_WHOLE = "was_whole"; ///< the digest of its dump

/// No cartridge holds as many; a broken file may claim them.
constexpr std::size_t MAX_INDICES = std::size_t{64} << 20;

constexpr const char* FOLDERS[] = {
    "pics", "tiles", "world_tiles", "overworld_sprites", "overworld_icons", "battle_anim_gfx"};

/// Moves every list under "bytes" into the side file.
void take_bytes(Value& value, SectionBytes& bytes) {
    // Lists are searched entry by entry, so a "bytes" list is found at any depth.
    if (List* list = value.if_array()) {
        for (Value& entry : *list) {
            take_bytes(entry, bytes);
        }
    }
    Record* row = value.if_object();
    if (!row) {
        return;
    }
    const Value* run = row->if_contains(BYTES_KEY);
    // Without a list under "bytes" the record keeps its keys, and only the values inside it
    // change.
    if (!run || !run->is_array()) {
        for (auto& entry : *row) {
            take_bytes(entry.value(), bytes);
        }
        return;
    }
    // A key cannot be renamed, and this one keeps its place.
    Record walked;
    // The record is rebuilt in the old order of its keys, with "payload" standing where "bytes"
    // stood.
    walked.reserve(row->size());
    for (auto& entry : *row) {
        if (entry.key() == BYTES_KEY) {
            walked[PAYLOAD_KEY] = bytes.add(packed_bytes(entry.value()));
        } else {
            take_bytes(entry.value(), bytes);
            walked[entry.key()] = std::move(entry.value());
        }
    }
    *row = std::move(walked);
}

} // namespace

// Compared for equality, so a cache with a higher number is stale as well.
const int RomCache::FORMAT_VERSION = 211;

const char* name_of(CacheState state) {
    // Indexed by the value of the enum, so the names must stand in the order of CacheState.
    constexpr const char* NAMES[] = {"missing", "stale", "incomplete", "usable", "damaged"};
    return NAMES[static_cast<int>(state)];
}

// The offset is taken before the run is appended: with 10 bytes kept so far, a run of 3 gets {10,
// 3}. Bytes are only ever appended, so spans given out earlier stay right.
std::array<std::size_t, 2> SectionBytes::place(ByteView run) {
    const std::size_t offset = all_.size();
    all_.insert(all_.end(), run.begin(), run.end());
    return {offset, run.size()};
}

void PayloadMap::set(const std::string& key, Bytes run) {
    // The index of a new key is the present size, which is where emplace_back puts its entry.
    // Indexes, unlike pointers, stay valid when the vector grows.
    const auto [place, is_new] = places_.try_emplace(key, entries_.size());
    if (is_new) {
        entries_.emplace_back(key, std::move(run));
    } else {
        entries_[place->second].second = std::move(run);
    }
}

const Bytes& PayloadMap::at(const std::string& key) const {
    // Shared by all lookups that fail, so that a reference can be returned. A reference to a real
    // entry lasts only until a new key makes the vector grow.
    static const Bytes NONE;
    const auto place = places_.find(key);
    return place == places_.end() ? NONE : entries_[place->second].second;
}

/// What a cache without a folder holds.
struct RomCache::Memory {
    std::map<std::string, Value> values;
    std::map<std::string, Bytes> files;
    // Asked only when a name is not found in the two maps; writes do not go down to it.
    std::optional<RomCache> below;
};

fs::path RomCache::directory_for(const Folders& folders, std::string_view game_id,
                                 std::string_view sha1) {
    std::string name(game_id);
    name += '_';
    // A digest shorter than eight digits is taken whole, and an empty one leaves just the id and
    // the underscore.
    name += sha1.substr(0, DIGEST_PREFIX);
    return folders.user / ROOT / path_of(name);
}

RomCache RomCache::in_memory() {
    RomCache cache{fs::path()};
    // Having a Memory is what marks a cache as one without a disk. Copies share it, so what one
    // writes the others read.
    cache.memory_ = std::make_shared<Memory>();
    return cache;
}

RomCache RomCache::in_memory_over(RomCache below) {
    RomCache cache = in_memory();
    cache.memory_->below = std::move(below);
    return cache;
}

CacheState RomCache::state_of(const Record& manifest) {
    if (manifest.empty()) {
        return CacheState::MISSING;
    }
    // The version is looked at before the flag, so an unfinished cache of another version is
    // stale, not incomplete. A manifest without a version counts as -1 and is stale too.
    if (int_of(manifest, "format_version", -1) != FORMAT_VERSION) {
        return CacheState::STALE;
    }
    return flag_of(manifest, "complete") ? CacheState::USABLE : CacheState::INCOMPLETE;
}

Result RomCache::remove() {
    // The lock is on the folder of all caches, not on this one, which is about to go.
    const FolderLock lock(directory_.parent_path());
    Result cleared = lock.held() ? clear() : Result::failure(refusals::IMPORT_RUNNING);
    if (cleared) {
        std::error_code stays, ignored;
        // clear() may leave a manifest with "was_whole", and whole_sha1() would go on reporting
        // the dump from it. If clear() has deleted it already, remove() sets no error, so that is
        // no failure.
        if (fs::remove(directory_ / MANIFEST, stays); stays) {
            return Result::failure("cache_not_removed", text_of_path(directory_));
        }
        fs::remove(directory_, ignored);
    }
    return cleared;
}

bool RomCache::clear_one() {
    std::error_code error;
    if (memory_ || fs::is_symlink(fs::symlink_status(directory_, error))) {
        return false;
    }
    const fs::path manifest = directory_ / MANIFEST;
    // One call is spent on the manifest. Afterwards it is either gone or holds "was_whole", so the
    // next call goes on to the other files.
    if (fs::exists(manifest, error) && !has(read_head(), WAS_WHOLE)) {
        return take_back_manifest().ok;
    }
    for (fs::recursive_directory_iterator at(directory_, error), end; !error && at != end;
         at.increment(error)) {
        // A link to a folder also answers is_directory() with true, so links are asked for first
        // and deleted as entries of their own. Real folders are left for clear().
        if (at->path() != manifest && (at->is_symlink(error) || !at->is_directory(error))) {
            return fs::remove(at->path(), error);
        }
    }
    return false;
}

Result RomCache::clear() {
    // A fresh Memory has no cache below either, so nothing shows through from there afterwards.
    if (memory_) {
        *memory_ = {};
        return Result::success();
    }
    if (directory_.empty()) {
        return Result::failure("no_cache_folder");
    }
    std::error_code ignored;
    const auto exists = [&ignored](const fs::path& path) {
        // Looks at the link itself, so that a link whose target is gone still counts as being
        // there.
        return fs::exists(fs::symlink_status(path, ignored));
    };
    // A link to a folder goes as a link; what it points at is not ours to empty.
    if (fs::is_symlink(fs::symlink_status(directory_, ignored))) {
        fs::remove(directory_, ignored);
        return exists(directory_) ? Result::failure("cache_not_removed", text_of_path(directory_))
                                  : Result::success();
    }
    // From here on the cache no longer counts as complete, whatever stops the deletion after this
    // step.
    if (Result taken = take_back_manifest(); !taken) {
        return taken;
    }
    for (const fs::path& entry : entries_of(directory_)) {
        // The manifest that is still there holds "was_whole" and must outlive the other files.
        if (entry.filename() != MANIFEST) {
            fs::remove_all(entry, ignored);
        }
    }
    fs::remove(directory_, ignored); // unless the manifest stays
    return Result::success();
}

Result RomCache::take_back_manifest() {
    const Record head = read_head();
    // Taken back already. To go on would lose the digest, because such a manifest has it under
    // "was_whole" and not under "sha1", from which the new one is filled.
    if (has(head, WAS_WHOLE)) {
        return Result::success();
    }
    const fs::path manifest = directory_ / MANIFEST;
    std::error_code ignored;
    const bool whole = flag_of(head, "complete") && !fs::is_symlink(manifest, ignored);
    // With the present version and "complete" false, state_of() calls this incomplete, even if the
    // old cache was of another version.
    const Record word{{"format_version", FORMAT_VERSION},
                      {"complete", false},
                      {WAS_WHOLE, text_of(head, "sha1")}};
    // If this write succeeds there is no moment without a manifest; only if it fails is the old
    // one deleted first.
    if (whole && write_json_file(manifest, word)) {
        return Result::success();
    }
    fs::remove_all(manifest, ignored);
    if (fs::exists(fs::symlink_status(manifest, ignored))) {
        return Result::failure("cache_not_removed", text_of_path(manifest));
    }
    if (whole) { // a full disk has room for it now
        // The result is dropped on purpose: the old manifest is gone, which is all that the caller
        // needs, and a failure here costs only the memory of the digest.
        write_json_file(manifest, word, JsonKeys::KEEP, Flush::LATER);
    }
    return Result::success();
}

std::string RomCache::whole_sha1() const {
    const Record head = read_head();
    // The version plays no part here, so a stale cache still tells which dump it came from. While
    // a new import runs, "complete" is false and the digest comes from "was_whole".
    return text_of(head, flag_of(head, "complete") ? "sha1" : WAS_WHOLE);
}

Result RomCache::prepare() {
    if (memory_) {
        return Result::success();
    }
    if (directory_.empty()) {
        return Result::failure("no_cache_folder");
    }
    for (const char* name : FOLDERS) {
        if (const fs::path folder = directory_ / name; !make_folder(folder)) {
            return Result::failure("folder_not_made", text_of_path(folder));
        }
    }
    // A manifest with "was_whole" already reads as incomplete, and a plain one in its place would
    // forget the digest.
    return has(read_head(), WAS_WHOLE)
               ? Result::success()
               : write_json_file(directory_ / MANIFEST,
                                 Record{{"format_version", FORMAT_VERSION}, {"complete", false}},
                                 JsonKeys::KEEP, Flush::LATER);
}

Result RomCache::write_json(const std::string& name, const Value& value) {
    if (memory_) {
        memory_->values[name] = value;
        return Result::success();
    }
    // Other files may reach the disk later, since flush_folder() below comes before the manifest
    // that vouches for them.
    if (name != MANIFEST) {
        return write_json_file(directory_ / path_of(name), value, JsonKeys::KEEP, Flush::LATER);
    }
    // The manifest makes the other files count, so they must be there for good.
    const Result flushed = flush_folder(directory_);
    if (!flushed) {
        return flushed;
    }
    Record files;
    std::error_code error;
    for (fs::recursive_directory_iterator at(directory_, error), end; !error && at != end;
         at.increment(error)) {
        // The manifest cannot list itself, because its length depends on this list.
        if (at->is_regular_file(error) && at->path() != directory_ / MANIFEST) {
            files[text_of_path(at->path().lexically_relative(directory_))] = at->file_size(error);
        }
    }
    // A copy, in which a "files" entry given by the caller is replaced by the one counted here.
    Record manifest = as_record(value);
    manifest[FILES_KEY] = std::move(files);
    return write_json_file(directory_ / MANIFEST, manifest);
}

// The value is taken by copy because take_bytes() rewrites it. Runs found there are appended
// behind those that the caller has put into the bytes, so the caller's spans stay valid.
Result RomCache::write_section(const std::string& name, Value value, SectionBytes bytes) {
    take_bytes(value, bytes);
    const Result written = write_json(name, value);
    return written ? write_indices(blob_name(name), bytes.all()) : written;
}

// The text is written as it stands, without a search for "bytes" lists: its rows must hold their
// spans into the given bytes already.
Result RomCache::write_section(const std::string& name, JsonText& rows, const SectionBytes& bytes) {
    const std::string text = rows.finish();
    if (memory_) {
        // Parsed back, so that read_json() gives a value here as it does from a file.
        memory_->values[name] = parse_written_json(text).value_or(Value());
    } else if (Result written = write_file(directory_ / path_of(name), text, Flush::LATER);
               !written) {
        return written;
    }
    return write_indices(blob_name(name), bytes.all());
}

Result RomCache::write_payload_map(const std::string& name, const PayloadMap& map) {
    Record spans;
    spans.reserve(map.size());
    SectionBytes bytes;
    for (const auto& [key, run] : map.entries()) {
        // Runs of 3 and 5 bytes get the spans [0, 3] and [3, 5], in the order of entries().
        spans[key] = Record{{PAYLOAD_KEY, bytes.add(run)}};
    }
    return write_section(name, std::move(spans), std::move(bytes));
}

Result RomCache::write_indices(const std::string& name, ByteView indices) {
    if (memory_) {
        // Kept uncompressed, which is why read_indices() returns it without decompressing.
        memory_->files[name] = Bytes(indices.begin(), indices.end());
        return Result::success();
    }
    return write_file(directory_ / path_of(name), compress(indices), Flush::LATER);
}

Record RomCache::read_manifest() const {
    std::optional<Value> manifest = read_json(MANIFEST);
    return manifest && manifest->is_object() ? std::move(manifest->get_object()) : Record{};
}

Record RomCache::read_head() const {
    if (memory_) {
        return read_manifest();
    }
    const std::optional<Bytes> text = read_file(directory_ / MANIFEST);
    // A manifest that cannot be read or parsed becomes an empty record, which state_of() reports
    // as missing.
    const auto head = text ? parse_plain_fields(text_of_bytes(*text)) : std::nullopt;
    return head.value_or(Record());
}

// Needs the record from read_manifest(), as that of read_head() has plain fields only and "files"
// is not one.
Result RomCache::check(const Record& manifest) const {
    for (const auto& [name, size] : record_of(manifest, FILES_KEY)) {
        const fs::path path = directory_ / path_of(name);
        std::error_code error;
        // On an error file_size() returns the highest value, which the cast turns into -1, so the
        // error is asked for as well. The length can be known of a file that may not be opened,
        // hence access().
        if (static_cast<std::int64_t>(fs::file_size(path, error)) != as_int(size) || error ||
            ::access(path.c_str(), R_OK) != 0) {
            return Result::failure("cache_file_missing", text_of_path(path));
        }
    }
    return Result::success();
}

std::optional<Value> RomCache::read_json(const std::string& name) const {
    if (memory_) {
        if (const auto found = memory_->values.find(name); found != memory_->values.end()) {
            return found->second;
        }
        return memory_->below ? memory_->below->read_json(name) : std::nullopt;
    }
    const auto text = read_file(directory_ / path_of(name));
    return text ? parse_written_json({reinterpret_cast<const char*>(text->data()), text->size()})
                : std::nullopt;
}

Bytes RomCache::read_indices(const std::string& name) const {
    if (memory_) {
        if (const auto found = memory_->files.find(name); found != memory_->files.end()) {
            return found->second;
        }
        return memory_->below ? memory_->below->read_indices(name) : Bytes{};
    }
    // Names of sheets may come from a mod; they never lead out of the cache.
    const auto frame =
        is_inner_path(name) ? read_file(directory_ / path_of(name)) : std::optional<Bytes>();
    // The limit is 67108864 bytes. A missing file and one that does not decompress both give empty
    // bytes.
    return frame ? decompress(*frame, MAX_INDICES).value_or(Bytes{}) : Bytes{};
}

std::string RomCache::blob_name(const std::string& name) {
    // Only the last ending is replaced: "overworld_icons/palettes.json" gives
    // "overworld_icons/palettes.bin". A name without a dot is kept whole and gets ".bin" added.
    return name.substr(0, name.rfind('.')) + ".bin";
}

std::string RomCache::pic(std::string_view atlas) {
    return "pics/" + std::string(atlas) + ".idx";
}

std::string RomCache::tile(std::string_view sheet) {
    return "tiles/" + std::string(sheet) + ".idx";
}

std::string RomCache::world_tile(int tileset) {
    // Two digits are the least, not the most: 7 gives "07.idx" and 123 gives "123.idx".
    return format_text("world_tiles/%02d.idx", tileset);
}

std::string RomCache::overworld_sprite(int sprite) {
    return format_text("overworld_sprites/%03d.idx", sprite);
}

std::string RomCache::overworld_icon(int icon) {
    return format_text("overworld_icons/%02d.idx", icon);
}

std::string RomCache::battle_anim_gfx(int sheet) {
    return format_text("battle_anim_gfx/%02d.idx", sheet);
}

Bytes packed_bytes(const Value& value) {
    const List& numbers = as_list(value);
    Bytes bytes;
    bytes.reserve(numbers.size());
    for (const Value& number : numbers) {
        // 300 becomes 44, and -1 becomes 255.
        bytes.push_back(static_cast<std::uint8_t>(as_int(number)));
    }
    return bytes;
}

List number_list(ByteView bytes) {
    return List(bytes.begin(), bytes.end());
}

} // namespace tavrel
