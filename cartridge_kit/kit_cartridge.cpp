/*
 * Collects named blocks, lets a planner find each a place in the dump, and then writes the real
 * addresses into the gaps they left. Kits call place() for their blocks and use_layout() for the
 * fields that tell an importer where things lie; compose() does the rest and yields dump, facts
 * and names. Block, plan entry and label are tied together by the block's position in the list.
 * Problems are gathered along the way instead of stopping the work, and a single one is enough for
 * compose() to refuse and hand out no dump.
 */
#include "cartridge_kit/kit_cartridge.h"

#include <algorithm>
#include <numeric>

#include "cartridge_kit/script/text_encoder.h"
#include "cartridge_kit/terminators.h"
#include "game/core/files/digest.h"
#include "game/core/files/files.h"
#include "game/core/text.h"
#include "game/rom/rom_registry.h"

namespace tavrel {

namespace {

// Marks a label as a place of the layout: "@" and then the path of the field, as supply_facts()
// looks for it.
constexpr char LAYOUT_MARK = '@';

/// Some checks read a little further than their table; nothing may end the dump too early for them.
constexpr int KEPT_FREE = 1024;

/// Where the processor sees a byte of the dump.
int address_of(int offset) {
    // The first bank is seen where it lies, any other through the window at 0x4000. With banks of
    // 0x4000 bytes, offset 0x8123 is seen at 0x4123.
    return offset < RomFile::BANK_SIZE ? offset : 0x4000 + offset % RomFile::BANK_SIZE;
}

/// The two check values in the header of an 8-bit cartridge, over everything else.
void seal(Bytes& dump) {
    constexpr std::size_t FIRST = 0x134, HEADER_SUM = 0x14D, SUM = 0x14E;
    int header = 0;
    for (std::size_t at = FIRST; at < HEADER_SUM; ++at) {
        header = header - dump[at] - 1;
    }
    // Has to be stored before the second sum, which covers this byte too.
    dump[HEADER_SUM] = static_cast<std::uint8_t>(header);
    unsigned sum = 0;
    for (std::size_t at = 0; at < dump.size(); ++at) {
        // The sum leaves out its own two bytes, whatever they hold. Only its lower 16 bits are
        // kept, the high byte first, unlike the addresses elsewhere in the dump.
        sum += at == SUM || at == SUM + 1 ? 0 : dump[at];
    }
    dump[SUM] = static_cast<std::uint8_t>(sum >> 8);
    dump[SUM + 1] = static_cast<std::uint8_t>(sum);
}

/// The check value of a wide cartridge, over its header alone.
void seal_wide(Bytes& dump) {
    constexpr std::size_t FIRST = 0xA0, HEADER_SUM = 0xBD;
    // The sum starts at 0x19 and is stored negated, so that header, start value and check value
    // add up to 0 in a byte.
    const int sum = std::accumulate(dump.begin() + FIRST, dump.begin() + HEADER_SUM, 0x19);
    dump[HEADER_SUM] = static_cast<std::uint8_t>(-sum);
}

/// Where the wide handheld sees the first byte of a dump.
constexpr std::int64_t WINDOW = 0x08000000;

} // namespace

std::filesystem::path ComposedCartridge::dump_path(const std::filesystem::path& folder) const {
    const auto generation = static_cast<std::size_t>(RomRegistry::generation_for(id));
    // Generations count from 1 and the extensions from 0.
    return folder / (id + "." + std::string(RomRegistry::EXTENSIONS[generation - 1]));
}

Result ComposedCartridge::write(const std::filesystem::path& folder,
                                const std::function<Result()>& before_facts) const {
    if (!ok) {
        return *this;
    }
    if (!make_folder(folder / "editions")) {
        return Result::failure("write_failed", text_of_path(folder));
    }
    // The facts are written last, and only when the dump and the caller's own step have succeeded.
    // Whoever finds a new file of facts can thus count on the dump beside it.
    Result written = write_file(dump_path(folder), dump);
    if (written && before_facts) {
        written = before_facts();
    }
    return written ? write_json_file(folder / "editions" / (id + ".json"), facts) : written;
}

KitCartridge::KitCartridge(std::string_view id)
    : id_(id), generation_(RomRegistry::generation_for(id)) {}

// Takes the block as finished: its size goes into the plan now, and its name becomes a label for
// its first byte.
void KitCartridge::place(std::string name, KitBlock block, Place where) {
    const std::size_t number = blocks_.size();
    block.labels[name] = 0;
    for (const auto& [label, distance] : block.labels) {
        // The first owner of a label keeps it, and the second is a complaint. This holds across
        // all blocks, since any of them may point to any label.
        if (!labels_.try_emplace(label, Spot{number, static_cast<int>(distance)}).second) {
            complain("Two things are called " + label + ".");
        }
    }
    // plan_ and blocks_ grow together, and the same index means the same block in both. The Spot
    // of a label relies on it.
    plan_.push_back({std::move(name), static_cast<int>(block.size()), std::move(where)});
    blocks_.push_back(std::move(block));
}

Result KitCartridge::find_country() {
    // With an error code the question doesn't throw; a folder that can't be read counts as
    // missing.
    std::error_code missing;
    return std::filesystem::is_directory(TAVREL_COUNTRY, missing)
               ? Result()
               : Result::refusal("Our country is not in \"" TAVREL_COUNTRY
                                 "\" any more. If this folder has moved, ./run builds it anew.");
}

std::vector<SourceLine> KitCartridge::country(const std::string& file) {
    const auto source = read_text_file(std::filesystem::path(TAVREL_COUNTRY) / file);
    if (!source) {
        complain("The country has no file " + file + ".");
    }
    // A missing file is read as an empty one, so the caller can go on and further problems come to
    // light in the same run.
    return read_lines(source.value_or(std::string()));
}

std::vector<std::string> KitCartridge::country_files(const std::string& folder) {
    std::vector<std::string> files;
    std::error_code failed;
    // If the folder can't be opened, the iterator is at its end at once and the list stays empty,
    // which the complaint below covers as well.
    const std::filesystem::directory_iterator entries(
        std::filesystem::path(TAVREL_COUNTRY) / folder, failed);
    for (const auto& entry : entries) {
        files.push_back(folder + "/" + text_of_path(entry.path().filename()));
    }
    if (files.empty()) {
        complain("The country has no folder " + folder + ".");
    }
    // A directory has no fixed order. Sorting makes every run place the same things in the same
    // order.
    std::ranges::sort(files);
    return files;
}

// A text that can't be encoded is reported, and whatever bytes there are go back to the caller,
// who doesn't have to check.
Bytes KitCartridge::text(std::string_view text) {
    EncodedText encoded = encode_text(text, generation_);
    if (!encoded.ok) {
        complain(encoded.message);
    }
    return std::move(encoded.bytes);
}

Bytes KitCartridge::string(std::string_view text) {
    EncodedText encoded = encode_string(text, generation_);
    if (!encoded.ok) {
        complain(encoded.message);
    }
    return std::move(encoded.bytes);
}

Bytes KitCartridge::rows(std::string_view text) {
    constexpr int NEXT_ROW = 0x4E;
    Bytes codes;
    for (const std::string& line : split_text(text, '\n')) {
        const Bytes row = string(line);
        codes.insert(codes.end(), row.begin(), row.end());
        // Each row loses its closing byte to the mark for the next row, and after the last row
        // that mark becomes the end of the whole text. This relies on string() closing every row
        // with one byte.
        codes.back() = NEXT_ROW;
    }
    codes.back() = END_OF_TEXT;
    return codes;
}

void KitCartridge::expect_text(std::string_view name, std::string_view text) {
    // Before use_layout() there is no record to write to, and the text is dropped without a word.
    if (texts_) {
        (*texts_)[name] = text;
    }
}

void KitCartridge::complain(std::string problem) {
    problems_.push_back(std::move(problem));
}

void KitCartridge::complain(std::string_view file, int line, std::string_view what) {
    complain(std::string(file) + ", line " + std::to_string(line) + ": " + std::string(what));
}

void KitCartridge::use_layout(std::vector<LayoutField> fields, Record& texts) {
    fields_ = std::move(fields);
    // Only the address is kept, so the record has to live until compose() has copied it.
    texts_ = &texts;
    for (const LayoutField& field : fields_) {
        // Clears the fields that still hold the place known from elsewhere, so that a field nobody
        // supplies can be told from one that is right. supply_facts() fills them in again from the
        // labels.
        if (field.movable && *field.place == field.known && generation_ != RomRegistry::GEN3) {
            *field.place = NOT_SUPPLIED; // where it lies in another dump says nothing here
        }
    }
}

// Needs the offsets of the planner, so it runs only after planning. Bytes are written low first.
void KitCartridge::fill_in(Bytes& dump, std::size_t block, const KitBlock::Fixup& fixup) {
    const PlannedBlock& here = plan_[block];
    const auto found = labels_.find(fixup.label);
    if (found == labels_.end()) {
        complain(here.name + " points to " + fixup.label + ", which does not exist.");
        return;
    }
    // Start of the target's block, the label within it, and the distance the pointer asks for:
    // 0x4000, 0x20 and 3 give 0x4023.
    const int target = plan_[found->second.block].offset + found->second.distance + fixup.distance;
    int bank = RomFile::bank_of(target);
    const auto at = static_cast<std::size_t>(here.offset) + fixup.at;
    switch (fixup.part) {
        case KitBlock::Part::NEAR_ADDRESS:
        case KitBlock::Part::CODE_ADDRESS:
            // These two store no bank, so the target has to be in sight already: in the same bank,
            // or for code also in bank 0. The address is written even after the complaint, which
            // does no harm because compose() then drops the dump.
            if (bank != RomFile::bank_of(here.offset) &&
                !(bank == 0 && fixup.part == KitBlock::Part::CODE_ADDRESS)) {
                complain(format_text("%s in bank %d points to %s in bank %d, but says no bank.",
                                     here.name.c_str(), RomFile::bank_of(here.offset),
                                     fixup.label.c_str(), bank));
            }
            [[fallthrough]];
        case KitBlock::Part::ADDRESS:
            dump[at] = static_cast<std::uint8_t>(address_of(target));
            dump[at + 1] = static_cast<std::uint8_t>(address_of(target) >> 8);
            return;
        case KitBlock::Part::PICTURE_BANK:
            // An empty table means that this edition stores the banks of pictures as they are.
            // Otherwise only the banks in the table can be pointed to.
            if (!picture_banks_.empty()) {
                const auto stored = picture_banks_.find(bank);
                if (stored == picture_banks_.end()) {
                    complain(format_text("%s lies in bank %d, where no picture can be pointed to.",
                                         fixup.label.c_str(), bank));
                    return;
                }
                bank = stored->second;
            }
            [[fallthrough]];
        case KitBlock::Part::BANK:
            dump[at] = static_cast<std::uint8_t>(bank);
            return;
        case KitBlock::Part::POINTER:
            for (std::size_t i = 0; i < 4; ++i) {
                // The shift by 8 * i takes the bytes from the lowest up: offset 0x123456 is seen
                // at 0x08123456 and stored as 56 34 12 08.
                dump[at + i] = static_cast<std::uint8_t>((WINDOW + target) >> 8 * i);
            }
    }
}

void KitCartridge::supply_facts() {
    for (const auto& [label, spot] : labels_) {
        // Ordinary labels only serve pointers between blocks; the marked ones tell the importer
        // where to look.
        if (!label.starts_with(LAYOUT_MARK)) {
            continue;
        }
        const auto field =
            std::ranges::find(fields_, std::string_view(label).substr(1), &LayoutField::path);
        const int offset = plan_[spot.block].offset + spot.distance;
        if (field == fields_.end()) {
            // A fixed field can't be told to anybody, since programs have its place built in. The
            // block has to lie exactly there, while a movable one simply reports where it came to
            // lie.
            complain("The layout has no place called " + label.substr(1) + ".");
        } else if (!field->movable && field->known != offset) {
            complain(format_text("%s lies at $%X, but every program looks for it at $%X.",
                                 label.c_str(), static_cast<unsigned>(offset),
                                 static_cast<unsigned>(field->known)));
        } else {
            *field->place = offset;
        }
    }
}

ComposedCartridge KitCartridge::compose() {
    ComposedCartridge cartridge;
    cartridge.id = id_;
    const auto size = static_cast<int>(RomRegistry::size_of_generation(generation_));
    const bool is_wide = generation_ == RomRegistry::GEN3;
    // The planner writes the offsets into plan_ and returns what didn't fit. It must leave the
    // entries in their order, because plan_[i] is matched with blocks_[i] below.
    for (std::string& problem :
         (is_wide ? plan_wide_cartridge : plan_cartridge)(plan_, size, KEPT_FREE)) {
        complain(std::move(problem));
    }
    // Offsets mean something only if planning went well, so nothing is copied after an earlier
    // problem.
    if (problems_.empty()) {
        cartridge.dump.resize(static_cast<std::size_t>(size));
        for (std::size_t i = 0; i < blocks_.size(); ++i) {
            std::ranges::copy(blocks_[i].bytes, cartridge.dump.begin() + plan_[i].offset);
            for (const KitBlock::Fixup& fixup : blocks_[i].fixups) {
                fill_in(cartridge.dump, i, fixup);
            }
        }
        supply_facts();
    }
    // Asked a second time, because filling the gaps and supplying the facts can bring new
    // complaints. All of them go into one message, a line for each.
    if (!problems_.empty()) {
        static_cast<Result&>(cartridge) = Result::refusal(join_texts(problems_, "\n"));
        cartridge.dump.clear();
        return cartridge;
    }
    (is_wide ? seal_wide : seal)(cartridge.dump);
    // From here on the order counts: the fields have their final places, and the dump is sealed
    // before its digest is taken, since the check values are part of what the digest covers.
    cartridge.open_places = open_places(fields_);
    cartridge.facts = {{"sha1", sha1_of(cartridge.dump)},
                       {"layout", facts_of(fields_)},
                       {"texts", texts_ ? *texts_ : Record()},
                       {"numbers", names.numbers_in_saves()}};
    cartridge.names = names;
    return cartridge;
}

} // namespace tavrel
