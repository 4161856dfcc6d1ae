/*
 * Copies scripts, texts and movements out of the dump, starting from one place and following
 * whatever the copied bytes refer to. A stack of open references drives the work: follow() takes
 * the top one, a keep method stores its bytes under the pointer key and puts what they name back
 * on the stack. Data go among the scripts too, but are marked as unsearched until a script leads
 * to them. command_queues() goes over the scripts stored so far, so it belongs after the scripts
 * have been added.
 */
#include "game/gen2/importer/world/reference_collector.h"

#include <algorithm>

#include "game/core/text.h"
#include "game/gen2/layout/world/maps.h"
#include "game/gen2/script/movement.h"
#include "game/gen2/script/world_script.h"
#include "game/rom/rom_registry.h"

namespace tavrel::Gen2Import {

using Gen2WorldScript::pointer_key;

namespace {

/// Far more than any cartridge has; a broken one could name every byte that it holds.
constexpr std::size_t MOST_PAYLOADS = 1 << 16;

// The payloads own their bytes and do not point into the dump.
Bytes copy_of(ByteView bytes) {
    return Bytes(bytes.begin(), bytes.end());
}

/// The bytes from a place on, at most so many; none for an address that leads nowhere.
ByteView window(const RomFile& rom, BankedAddress at, int longest) {
    const int start = rom.target(at);
    // An address may be valid yet close to the end of the dump, so the window can be shorter than
    // asked for.
    return start < 0 ? ByteView() : rom.view(start, std::min(longest, rom.size() - start));
}

// Refusing a known key is also what ends the search when scripts or texts refer to each other in a
// circle. The limit counts for each map by itself.
bool is_wanted(const PayloadMap& map, const std::string& key, ByteView bytes) {
    return !bytes.empty() && map.size() < MOST_PAYLOADS && !map.has(key);
}

// What one text needs: how many bytes to store, and the places of other texts that it names.
struct TextScan {
    std::size_t length = 0;
    std::vector<BankedAddress> far_texts;
};

/// A text lasts until a byte that ends it, and as long as its commands run: the byte may also be
/// part of an address.
TextScan scan_text(ByteView bytes) {
    // Each far text is answered with an end and nothing else, so that decoding stays within this
    // text while the place is noted. The bytes are static because the view handed back must
    // outlive the callback.
    static const Bytes ALONE = {Gen2TextStream::TX_END};
    TextScan scan;
    std::vector<BankedAddress> named;
    TextContext context;
    context.far = [&named](BankedAddress at) {
        named.push_back(at);
        return ByteView(ALONE);
    };
    const DecodedText text = Gen2TextStream::decode(bytes, 0, context);
    const auto end = std::ranges::find_if(bytes, [](int byte) {
        return byte == Gen2WorldScript::TEXT_TERMINATOR || byte == Gen2WorldScript::TEXT_PROMPT;
    });
    // The end byte itself is stored; without one, the whole window is. If the first such byte is
    // at offset 9, the length is 10, and a decoding that ran for 14 bytes raises it to 14.
    scan.length =
        end == bytes.end() ? bytes.size() : static_cast<std::size_t>(end - bytes.begin()) + 1;
    if (text.ok) {
        scan.length = std::max(scan.length, static_cast<std::size_t>(text.bytes));
    }
    // Whatever looks like a far text counts as one, up to the first end.
    for (std::size_t at = 0; at + 3 < scan.length && bytes[at] != Gen2TextStream::TX_END;) {
        // Behind the command come the address, low byte first, and the bank: 10 4A 05 is bank 5,
        // address $4A10. All four bytes are stepped over, so that none of them is taken for a
        // command or an end.
        if (bytes[at] == Gen2TextStream::TX_FAR) {
            scan.far_texts.push_back({bytes[at + 3], bytes[at + 1] | bytes[at + 2] << 8});
            at += 4;
        } else {
            ++at;
        }
    }
    // Places found both ways appear twice, which does no harm: the second is known by the time it
    // is followed.
    if (text.ok) {
        scan.far_texts.insert(scan.far_texts.end(), named.begin(), named.end());
    }
    return scan;
}

} // namespace

// Both the dump and the payloads are held by reference and must outlive the collector.
ReferenceCollector::ReferenceCollector(const RomFile& rom, WorldPayloads& into)
    : rom_(rom), found_(into), third_(rom.id() == RomRegistry::QUENLOE) {}

void ReferenceCollector::add_data(BankedAddress at) {
    const ByteView bytes = window(rom_, at, Gen2WorldScript::MAX_SCRIPT_BYTES);
    const std::string key = pointer_key(at);
    const bool known = found_.scripts.has(key);
    if (!known && !is_wanted(found_.scripts, key, bytes)) {
        return;
    }
    // The longest data are the blocks of a whole map.
    constexpr std::size_t LONGEST =
        Gen2Layout::MAP_MAX_WIDTH_BLOCKS * Gen2Layout::MAP_MAX_HEIGHT_BLOCKS;
    // What lies here may be a script or plain data, so the longer of the two readings is kept,
    // within the window.
    const std::size_t length = std::max(Gen2WorldScript::stored_script(bytes, third_).size(),
                                        std::min(LONGEST, bytes.size()));
    // Bytes already stored may be replaced by a longer copy, but never by a shorter one.
    if (found_.scripts.at(key).size() < length) {
        found_.scripts.set(key, copy_of(bytes.first(length)));
    }
    // A known key gets no new mark, since that would have a script searched again when the next
    // one leads to it.
    if (!known) {
        found_.unsearched.insert(key);
    }
}

void ReferenceCollector::follow(Reference first) {
    open_.push_back(first);
    while (!open_.empty()) {
        // A copy, not a reference: the entry is popped at once, and the keep methods push onto the
        // same stack.
        const auto [kind, at] = open_.back();
        open_.pop_back();
        switch (kind) {
            case Kind::SCRIPT:
                keep_script(at);
                break;
            case Kind::TEXT:
                keep_text(at);
                break;
            case Kind::MOVEMENT:
                keep_movement(at);
        }
    }
}

/// The first of them is the next to be followed.
void ReferenceCollector::leave_open(Kind kind, const std::vector<BankedAddress>& places) {
    for (auto place = places.rbegin(); place != places.rend(); ++place) {
        open_.push_back({kind, *place});
    }
}

// A new script is stored and searched. One that add_data() stored earlier loses its mark here and
// is searched now; anything else has had its turn or cannot be kept, and ends here.
void ReferenceCollector::keep_script(BankedAddress at) {
    const ByteView bytes = window(rom_, at, Gen2WorldScript::MAX_SCRIPT_BYTES);
    const std::string key = pointer_key(at);
    if (is_wanted(found_.scripts, key, bytes)) {
        found_.scripts.set(key, copy_of(Gen2WorldScript::stored_script(bytes, third_)));
    } else if (found_.unsearched.erase(key) == 0) {
        return;
    }
    const ScriptReferences references = Gen2WorldScript::scan_references(bytes, at.bank, third_);
    for (const BankedAddress data : references.data) {
        add_data(data);
    }
    // Pushed in reverse, as the last one in is followed first. With scripts A and B and a text T,
    // the order is A with all it leads to, then B with the same, then T.
    leave_open(Kind::MOVEMENT, references.movements);
    leave_open(Kind::TEXT, references.texts);
    leave_open(Kind::SCRIPT, references.scripts);
}

void ReferenceCollector::keep_text(BankedAddress at) {
    const ByteView bytes = window(rom_, at, Gen2WorldScript::MAX_TEXT_BYTES);
    const std::string key = pointer_key(at);
    if (is_wanted(found_.text, key, bytes)) {
        const TextScan scan = scan_text(bytes);
        // Stored before its far texts are followed, so one that names this text again finds it
        // known.
        found_.text.set(key, copy_of(bytes.first(scan.length)));
        leave_open(Kind::TEXT, scan.far_texts);
    }
}

void ReferenceCollector::keep_movement(BankedAddress at) {
    const ByteView bytes = window(rom_, at, Gen2WorldMovement::MAX_BYTES);
    const std::string key = pointer_key(at);
    if (is_wanted(found_.movements, key, bytes)) {
        // A movement that does not decode is left out entirely, since its length is then unknown.
        if (const DecodedMovement movement = Gen2WorldMovement::decode(bytes); movement.ok) {
            found_.movements.set(key,
                                 copy_of(bytes.first(static_cast<std::size_t>(movement.bytes))));
        }
    }
}

Record ReferenceCollector::command_queues() {
    Record queues;
    // By index, since queues add scripts, which are searched in their turn.
    for (std::size_t i = 0; i < found_.scripts.size(); ++i) {
        const auto& [key, bytes] = found_.scripts.entries()[i];
        // The key begins with the bank, up to the colon. Key and bytes are read before the first
        // queue is handled, because command_queue() may add scripts and so move the entries.
        const auto bank = static_cast<int>(number_of_text(key.substr(0, key.find(':')), -1));
        for (const BankedAddress at :
             Gen2WorldScript::scan_references(bytes, bank, third_).command_queues) {
            const std::string place = pointer_key(at);
            if (has(queues, place)) {
                continue;
            }
            if (Record queue = command_queue(at); !queue.empty()) {
                queues[place] = std::move(queue);
            }
        }
    }
    return queues;
}

// An empty record means that the queue is left out: its entry does not decode, or its stone table
// does not hold. Queues of another type are kept with the address of their data alone.
Record ReferenceCollector::command_queue(BankedAddress at) {
    const CommandQueueEntry entry = Gen2WorldScript::decode_command_queue_entry(
        window(rom_, at, Gen2WorldScript::CMDQUEUE_ENTRY_SIZE));
    if (!entry.ok) {
        return {};
    }
    Record queue{{"bank", at.bank},
                 {"address", at.address},
                 {"type", entry.type},
                 {"data_address", entry.address}};
    if (entry.type == Gen2WorldScript::CMDQUEUE_STONETABLE) {
        constexpr int LONGEST =
            Gen2WorldScript::MAX_STONETABLE_ROWS * Gen2WorldScript::STONETABLE_ROW_SIZE + 1;
        const StoneTable table =
            Gen2WorldScript::decode_stone_table(window(rom_, {at.bank, entry.address}, LONGEST));
        // All rows are tested before the first script is added, so a refused table leaves no
        // scripts behind.
        if (!table.ok || table.rows.empty() ||
            !std::ranges::all_of(
                table.rows, [](const StoneRow& row) { return RomFile::is_banked(row.script); })) {
            return {};
        }
        List rows;
        for (const StoneRow& row : table.rows) {
            // A row gives only an address; the bank is that of the queue. Scripts added here come
            // into the list that command_queues() is going through, which reaches them later.
            add_script({at.bank, row.script});
            rows.push_back({{"warp", row.warp}, {"object", row.object}, {"script", row.script}});
        }
        queue["rows"] = std::move(rows);
    }
    return queue;
}

} // namespace tavrel::Gen2Import
