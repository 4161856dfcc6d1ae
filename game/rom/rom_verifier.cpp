/*
 * Tells which edition a cartridge dump is, first by its length and then by its SHA-1, and words
 * the outcome for the user. identify does the work in steps: where a step fails it returns at
 * once, with a status and message that fit how far it got. advice takes that finished result and
 * lengthens the message for an unknown dump, from the editions that identify noted in it.
 * has_known_size and candidates_in are cheap tests by length and by extension, which hash nothing.
 * Nothing is remembered between calls.
 */
#include "game/rom/rom_verifier.h"

#include <algorithm>
#include <fstream>

#include "game/core/files/digest.h"
#include "game/core/files/files.h"
#include "game/core/text.h"
#include "game/rom/rom_header.h"

namespace tavrel::RomVerifier {

namespace fs = std::filesystem;

namespace {

// Files are hashed in pieces of this size, so that memory use doesn't grow with the file.
constexpr std::size_t CHUNK_SIZE = 65536;
constexpr int GENERATIONS[] = {RomRegistry::GEN1, RomRegistry::GEN2, RomRegistry::GEN3};

std::string known_sizes() {
    std::vector<std::string> sizes;
    for (const int generation : GENERATIONS) {
        sizes.push_back(std::to_string(RomRegistry::size_of_generation(generation)) + " bytes");
    }
    return join_texts(sizes, " or ");
}

/// How packed files begin.
constexpr std::string_view PACKED[] = {"PK\x03\x04",
                                       "7z\xBC\xAF",
                                       "Rar!",
                                       "\x1F\x8B",
                                       "BZh",
                                       "\xFD"
                                       "7zXZ",
                                       "\x28\xB5\x2F\xFD"};

/// What made a dump longer or shorter than its cartridge, as far as that can be seen.
std::string what_is_wrong(const fs::path& path, std::int64_t size) {
    // Just this surplus over a known size counts as a copier's header. Any other surplus is left
    // to the cartridge's own header to explain.
    constexpr std::int64_t COPIERS_HEADER = 512;
    // Reaches to the end of the two-byte global checksum, which is as much of the file as the
    // tests below look at.
    Bytes start(RomHeader::GLOBAL_CHECKSUM + 2);
    std::ifstream file(path, std::ios::binary);
    file.read(reinterpret_cast<char*>(start.data()), std::ssize(start));
    // A short file leaves the rest of the buffer zero. Cutting it off lets rom.size() tell below
    // whether the header was there in full.
    start.resize(static_cast<std::size_t>(file.gcount()));
    const std::string_view text = text_of_bytes(start);
    // Comes first because the length of a packed file says nothing about the cartridge in it.
    if (std::ranges::any_of(PACKED, [&](auto sign) { return text.starts_with(sign); })) {
        return " It is packed: unpack it first.";
    }
    if (RomRegistry::is_known_size(size - COPIERS_HEADER)) {
        return format_text(
            " A device that copies cartridges has put %d bytes in front of it. Take "
            "them away, and it fits.",
            static_cast<int>(COPIERS_HEADER));
    }
    // The view in text looks into start, so it must not be used after this move.
    const RomFile rom = RomFile::from_bytes(std::move(start));
    const RomHeader header = RomHeader::parse(rom);
    const std::int64_t whole = header.declared_rom_size();
    // The declared size is believed only if the header's own checksum fits, since stray bytes
    // could declare a likely size too. A file as long as its header says has nothing wrong that
    // can be seen here, and gets an empty answer.
    if (rom.size() <= RomHeader::GLOBAL_CHECKSUM || !RomRegistry::is_known_size(whole) ||
        whole == size || header.header_checksum != RomHeader::compute_header_checksum(rom)) {
        return {};
    }
    // If the header declares 2097152 bytes and the file has 1048576, it was cut short. The other
    // way round, something follows the cartridge.
    return " This cartridge has " + std::to_string(whole) + " bytes: " +
           (size < whole ? "the file was cut short. Copy it again."
                         : "the file holds something else behind it.");
}

/// Why a dump cannot be the edition whose file names it: somebody has copied another's.
std::string doubt(const Edition& edition, const std::string& sha1, std::int64_t size,
                  const EditionFacts& facts) {
    // An empty answer means no doubt. Both tests need the digest to have been found in the file of
    // this edition.
    const std::string file = std::string(edition.id) + ".json";
    // A lookup by digest yields a single edition, so a second one with the same digest has to be
    // searched for. Which of the two is wrong can't be told, so the message names both.
    for (const Edition& other : RomRegistry::editions()) {
        if (other.id != edition.id && facts.sha1_for(other.id) == sha1) {
            return file + " and " + std::string(other.id) + ".json name the same dump (sha1 " +
                   sha1 + "). One of them is wrong.";
        }
    }
    const std::int64_t due = RomRegistry::size_for(edition.id);
    return size == due ? ""
                       : file + " names this dump (sha1 " + sha1 + "), but " +
                             std::string(edition.title) + " has " + std::to_string(due) +
                             " bytes, and it has " + std::to_string(size) + ".";
}

} // namespace

// Gives an empty text if the file can't be opened or a read breaks off, so a digest of half a file
// doesn't get out.
std::string sha1_of_file(const fs::path& path) {
    std::ifstream file(path, std::ios::binary);
    if (!file) {
        return {};
    }
    Sha1 digest;
    Bytes chunk(CHUNK_SIZE);
    // The last read comes up short and ends the loop, but its bytes still count: 70000 bytes are
    // added as 65536 and then 4464. After an exact multiple, one more read adds nothing.
    while (file) {
        file.read(reinterpret_cast<char*>(chunk.data()), CHUNK_SIZE);
        digest.add(ByteView(chunk).first(static_cast<std::size_t>(file.gcount())));
    }
    // Reaching the end sets the fail bit as well, so bad() is what tells a real read error from a
    // normal end.
    return file.bad() ? std::string() : digest.finish();
}

Identification identify(const fs::path& path, const EditionFacts& facts) {
    Identification found;
    std::error_code error;
    // The overloads with an error code don't throw. A missing file and a folder both end here,
    // with the status NOT_FOUND that a new Identification has.
    if (!fs::is_regular_file(path, error)) {
        found.message = "No file at " + text_of_path(path);
        return found;
    }
    const std::uintmax_t size = fs::file_size(path, error);
    // The length of a file can often be had without the right to read it, so it is opened once as
    // a trial.
    if (error || !std::ifstream(path, std::ios::binary)) {
        found.message = "Could not open " + text_of_path(path);
        return found;
    }
    // Tested before hashing, so that a large file of some other kind isn't read to its end.
    if (!RomRegistry::is_known_size(static_cast<std::int64_t>(size))) {
        found.status = Status::WRONG_SIZE;
        found.message = "That file is " + std::to_string(size) +
                        " bytes; a supported cartridge is " + known_sizes() + "." +
                        what_is_wrong(path, static_cast<std::int64_t>(size));
        return found;
    }
    found.sha1 = sha1_of_file(path);
    const Edition* edition = facts.lookup(found.sha1);
    if (!edition) {
        // Half of a large cartridge is as long as a small one.
        if (const std::string fault = what_is_wrong(path, static_cast<std::int64_t>(size));
            !fault.empty()) {
            found.status = Status::WRONG_SIZE;
            found.message = "That file is " + std::to_string(size) + " bytes." + fault;
            return found;
        }
        found.status = Status::UNKNOWN_ROM;
        found.message = "Unrecognised ROM (sha1 " + found.sha1 + "). tavrel supports " +
                        RomRegistry::titles_of(RomRegistry::offered(false)) + ".";
        // advice goes through these editions later to say which file of facts is missing or
        // differs.
        for (const int generation : GENERATIONS) {
            if (RomRegistry::size_of_generation(generation) == static_cast<std::int64_t>(size)) {
                found.editions = RomRegistry::ids_of_generation(generation);
            }
        }
        return found;
    }
    // The doubt is put straight into the message. If it is empty, the dump has passed, and the
    // message is filled in below.
    found.message = doubt(*edition, found.sha1, static_cast<std::int64_t>(size), facts);
    if (!found.message.empty()) {
        found.status = Status::WRONG_FACTS;
        return found;
    }
    found.status = Status::OK;
    found.id = edition->id;
    found.title = edition->title;
    found.revision = edition->revision;
    found.message = found.title + " (" + found.revision + ")";
    return found;
}

// Answers other than UNKNOWN_ROM pass through unchanged. For an unknown dump the editions of its
// size are sorted into three kinds: facts that have a problem, facts that name another digest, and
// no facts.
std::string advice(const Identification& found, const EditionFacts& facts, const Folders& folders) {
    if (found.status != Status::UNKNOWN_ROM) {
        return found.message;
    }
    std::vector<std::string> named, lacking;
    std::string broken;
    for (const std::string& id : found.editions) {
        if (const std::string& problem = facts.problem(id); !problem.empty()) {
            broken += " " + problem;
        } else if (facts.has(id)) {
            named.push_back(id + ".json " + facts.sha1_for(id));
        } else {
            lacking.push_back(id);
        }
    }
    // The short form leaves out the list of supported titles, as more exact advice follows. With
    // nothing broken or lacking, the longer message from identify is used.
    std::string text = "Unrecognised ROM (sha1 " + found.sha1 + ")." + broken;
    if (broken.empty() && lacking.empty()) {
        text = found.message;
    }
    if (!named.empty()) {
        text += " The files for cartridges of this size name others: " + join_texts(named, ", ") +
                ". If one is meant for this dump, correct its digest or replace it.";
    }
    if (!broken.empty() || lacking.empty()) {
        return text; // what seems to be missing may stand in a file that cannot be read
    }
    text +=
        " If it is a good dump" + std::string(named.empty() ? "" : " of another cartridge") +
        ", it needs a file of facts, which says where things lie in it. None come with tavrel for "
        "real ones; \"build/workbench facts NAME\" prints an empty one. Put it into " +
        text_of_path(folders.user / "editions") + " as";
    // The last id gets the full stop, which works because the ids differ from one another.
    for (const std::string& id : lacking) {
        text += "\n" + id + ".json if " + std::string(RomRegistry::row_for(id)->known_by) +
                (id == lacking.back() ? "." : ",");
    }
    return text;
}

// Hashes the whole file on each call if its length is a known one.
bool is_valid(const fs::path& path, const EditionFacts& facts) {
    return identify(path, facts).status == Status::OK;
}

bool has_known_size(const fs::path& path) {
    std::error_code error;
    // What is not a regular file counts as 0 bytes long. If file_size fails, its huge return value
    // is not looked up, as the error is tested first.
    const std::uintmax_t size = fs::is_regular_file(path, error) ? fs::file_size(path, error) : 0;
    return !error && RomRegistry::is_known_size(static_cast<std::int64_t>(size));
}

// Goes by name alone and opens no file, so what it returns still has to be identified.
std::vector<fs::path> candidates_in(const fs::path& folder) {
    std::vector<fs::path> paths = entries_of(folder);
    std::erase_if(paths, [](const fs::path& path) {
        const std::string extension = lower_case(text_of_path(path.extension()));
        std::error_code error;
        // The empty extension must be tested first, since substr(1) throws on an empty text.
        // Otherwise it takes off the dot: \".GB\" becomes \".gb\" and then \"gb\".
        return extension.empty() || fs::is_directory(path, error) ||
               std::ranges::find(RomRegistry::EXTENSIONS, extension.substr(1)) ==
                   std::end(RomRegistry::EXTENSIONS);
    });
    return paths;
}

} // namespace tavrel::RomVerifier
