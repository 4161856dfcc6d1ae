/*
 * Merges what the sources offer, what is installed and what merely lies in a folder into groups of
 * rows, and derives the action for a row. groups() walks the sources in order, then the installed
 * mods, then the remaining folders; the shared set `taken` gives an id to whoever comes first, so
 * no id gets two rows. Groups without rows are dropped and the others sorted by before(), which
 * compares folded names. action_for() needs nothing but a finished row.
 */
#include "game/mods/packages/mod_catalogue.h"

#include <algorithm>

#include "game/core/text.h"

namespace tavrel::Gen2ModCatalogue {

namespace {

/// "Öl" stands beside "öl", as "Lamp" does beside "lamp".
std::string folded(const std::string& name) {
    // In UTF-8 the capitals from À to Þ are the byte C3 followed by 80 to 9E, and the small letter
    // lies 0x20 higher: Ö is C3 96, ö is C3 B6. The byte 97 in that range is the sign ×, which
    // would otherwise turn into ÷.
    constexpr char LETTERS_FROM_A_GRAVE = '\xC3', A_GRAVE = '\x80', TIMES = '\x97', THORN = '\x9E';
    std::string text = lower_case(name);
    for (std::size_t i = 1; i < text.size(); ++i) {
        if (text[i - 1] == LETTERS_FROM_A_GRAVE && text[i] >= A_GRAVE && text[i] <= THORN &&
            text[i] != TIMES) {
            text[i] = static_cast<char>(text[i] + 0x20);
        }
    }
    return text;
}

/// "Lamp 9" comes before "lamp 10".
bool before(const Row& a, const Row& b) {
    const std::string x = folded(a.name), y = folded(b.name);
    std::size_t i = 0, j = 0;
    const auto digit = [](char c) { return c >= '0' && c <= '9'; };
    while (i < x.size() && j < y.size()) {
        if (digit(x[i]) && digit(y[j])) {
            const auto number = [&](const std::string& text, std::size_t& at) {
                while (at < text.size() && text[at] == '0') {
                    ++at;
                }
                const std::size_t start = at;
                while (at < text.size() && digit(text[at])) {
                    ++at;
                }
                return text.substr(start, at - start);
            };
            // Numbers stay text without their leading zeros, so no length overflows. More digits
            // mean a larger number: "9" comes before "10" because 1 < 2. "007" and "7" count as
            // equal, and the comparison goes on behind both.
            const std::string left = number(x, i), right = number(y, j);
            if (left != right) {
                return left.size() != right.size() ? left.size() < right.size() : left < right;
            }
        } else if (x[i] != y[j]) {
            return x.compare(i, 1, y, j, 1) < 0; // as bytes: other letters come after ours
        } else {
            ++i;
            ++j;
        }
    }
    // At least one name has run out here, and the shorter one comes first. Names that are equal to
    // the end are ordered by id, so their order does not depend on the input.
    return x.size() - i != y.size() - j ? x.size() - i < y.size() - j : a.id < b.id;
}

} // namespace

std::vector<Group> groups(const std::vector<SharedManifest>& installed,
                          const std::vector<VellModIndex::Source>& sources,
                          const std::map<std::string, std::vector<ModListing>>& listings,
                          const std::set<std::string>& present, const Gen2ModState& state,
                          const ModOrigins::All& origins) {
    std::set<std::string> taken;
    const auto row_of = [&](const std::string& id, const ModListing* listing,
                            const VellModIndex::Source& source) {
        Row row{.id = id,
                .name = listing ? listing->name : id,
                .feed = source.feed,
                .source_label = source.label};
        const auto own = std::ranges::find(installed, id, [](const auto& mod) { return mod->id; });
        if (listing) {
            row.listing = *listing;
            row.version = listing->version;
        }
        if (own != installed.end()) {
            row.manifest = *own;
            // What is installed wins over the listing; the version on offer can still be read from
            // row.listing.
            row.name = (*own)->name;
            row.version = (*own)->version;
            row.enabled = state.is_enabled(id);
        }
        row.present = !listing || row.manifest || present.contains(id);
        row.update = VellModIndex::update_state(listing ? listing->version : "",
                                                row.manifest ? row.manifest->version : "");
        // One that has changed since it was downloaded was put there by hand.
        const auto origin = origins.find(id);
        if (origin != origins.end() && row.manifest &&
            origin->second.held == row.manifest->version) {
            row.origin = origin->second;
        }
        // If a source lists 1.3 but the manifest in its archive says 1.2, the mod stays older than
        // its listing however often it is downloaded. An origin that records 1.3 as offered by
        // this same source ends that.
        if (row.update == ModUpdate::UPDATE_AVAILABLE && row.origin.feed == source.feed &&
            row.origin.offered == listing->version) {
            row.update = ModUpdate::UP_TO_DATE; // its archive holds no newer one
        }
        taken.insert(id);
        return row;
    };
    std::vector<Group> groups;
    for (const VellModIndex::Source& source : sources) {
        Group group{source, {}};
        if (const auto entries = listings.find(source.feed); entries != listings.end()) {
            for (const ModListing& listing : entries->second) {
                if (!taken.contains(listing.id)) {
                    group.rows.push_back(row_of(listing.id, &listing, source));
                }
            }
        }
        groups.push_back(std::move(group));
    }
    Group files{{"", FILE_LABEL}, {}};
    const VellModIndex::Source& file = files.source;
    for (const SharedManifest& mod : installed) {
        if (!taken.contains(mod->id)) {
            files.rows.push_back(row_of(mod->id, nullptr, file));
        }
    }
    // A folder that still has no row gets one under its own name and without a manifest, which
    // action_for() answers with REPLACE.
    for (const std::string& folder : present) {
        if (!taken.contains(folder)) {
            files.rows.push_back(row_of(folder, nullptr, file));
        }
    }
    groups.push_back(std::move(files));
    std::erase_if(groups, [](const Group& group) { return group.rows.empty(); });
    for (Group& group : groups) {
        std::ranges::sort(group.rows, before);
    }
    return groups;
}

Action action_for(const Row& row) {
    // The missing folder is tested first, since such a row has no manifest either.
    return !row.present                                ? Action::DOWNLOAD
           : !row.installed()                          ? Action::REPLACE
           : row.update == ModUpdate::UPDATE_AVAILABLE ? Action::UPDATE
                                                       : Action::REMOVE;
}

} // namespace tavrel::Gen2ModCatalogue
