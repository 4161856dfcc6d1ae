/*
 * Checks how a cartridge dump is recognised: the registry knows ids, sizes and titles by itself,
 * the facts files supply the SHA-1 digests, and the verifier joins both to name a dump or to say
 * what is wrong with it. The tests write real files into temporary folders and compare the wording
 * of messages, so a reworded message fails here. Within a test the steps build on one another, as
 * files and facts added earlier stay in force until they are replaced.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "game/core/files/digest.h"
#include "game/core/files/files.h"
#include "game/rom/edition_facts.h"
#include "game/rom/rom_file.h"
#include "game/rom/rom_header.h"
#include "game/rom/rom_verifier.h"

namespace tavrel {
namespace {

using RomVerifier::Status;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

/// A user's folder and a program's folder with edition files in them.
struct Installation {
    // The two folders stand before folders because members are initialised in the order of their
    // declaration, and folders needs both paths.
    TemporaryFolder user, program;
    Folders folders{user.path(), program.path()};

    // An ASSERT needs a function that returns void, and it leaves only this function: the calling
    // test goes on after a failed write.
    void write(const TemporaryFolder& where, std::string_view id, std::string_view text) {
        make_folder(where.path() / "editions");
        ASSERT_TRUE(write_file(where.path() / "editions" / (std::string(id) + ".json"), text).ok);
    }
};

// Forty digits are the length of a SHA-1 digest in hexadecimal, and both letters are valid digits.
const std::string DIGEST_A(40, 'a'), DIGEST_B(40, 'b');

TEST(RomRegistry, KnowsItsEditionsWithoutAnyFacts) {
    EXPECT_THAT(RomRegistry::offered(false),
                ElementsAre("tarsel", "miravo", "ostrin", "belvan", "corrith", "quenloe"));
    // The six offered above and the five of dev_ids() make eleven.
    EXPECT_EQ(RomRegistry::offered(true).size(), 11u);
    EXPECT_THAT(RomRegistry::dev_ids(),
                ElementsAre("falvik", "pellisk", "hadrune", "wenthal", "thessol"));
    EXPECT_EQ(RomRegistry::row_for("quenloe")->revision, "USA/Europe Rev 1");
    EXPECT_EQ(RomRegistry::row_for("nobody"), nullptr);
    EXPECT_EQ(RomRegistry::generation_for("nobody"), 0);
    EXPECT_EQ(RomRegistry::size_for("nobody"), 0);
    EXPECT_FALSE(RomRegistry::is_known_size(0));

    // Three titles are the fewest that show both joints, the comma and the final "and".
    const std::vector<std::string> ids = {"tarsel", "belvan", "falvik"};
    const std::span all(ids);
    EXPECT_EQ(RomRegistry::titles_of(all.first(0)), "");
    EXPECT_EQ(RomRegistry::titles_of(all.first(1)), "Tarsel");
    EXPECT_EQ(RomRegistry::titles_of(all.first(2)), "Tarsel and Belvan");
    EXPECT_EQ(RomRegistry::titles_of(all), "Tarsel, Belvan and Falvik");
}

TEST(EditionFacts, TheUsersFileWinsAndBrokenOnesSayWhy) {
    Installation here;
    // Upper-case digits go in and the lower-case DIGEST_A comes out below, so the digest is
    // brought to one case on the way.
    here.write(here.user, "belvan",
               R"({"sha1": ")" + std::string(40, 'A') +
                   R"(", "layout": {"font": 5}, "texts": {"name": "OURS"}})");
    // The user's file for the same edition must hide this one altogether: DIGEST_B then belongs to
    // tarsel alone, as the lookup below shows.
    here.write(here.program, "belvan", R"({"sha1": ")" + DIGEST_B + R"("})");
    here.write(here.program, "tarsel", R"({"sha1": ")" + DIGEST_B + R"("})");
    // The comma after the second line is missing, so a reader stumbles only at the start of the
    // third, and that is the line the message has to name.
    here.write(here.user, "quenloe", "{\n  \"sha1\": \"\"\n  \"layout\": {}\n}");
    here.write(here.user, "corrith", R"({"sha1": "../../etc"})");
    // Names as people and their editors write them.
    here.write(here.user, "Ostrin", R"({"sha1": ")" + std::string(40, 'c') + R"("})");
    // write() adds .json once more, and the rename below turns MIRAVO.json.json into
    // MIRAVO.json.txt, as an editor does that appends its own extension.
    here.write(here.user, "MIRAVO.json", "");
    std::filesystem::rename(here.user.path() / "editions/MIRAVO.json.json",
                            here.user.path() / "editions/MIRAVO.json.txt");
    // The constructor reads the folders, so the files have to be there by now.
    const EditionFacts facts(here.folders);

    EXPECT_EQ(facts.sha1_for("belvan"), DIGEST_A);
    EXPECT_EQ(facts.lookup(std::string(40, 'A'))->id, "belvan") << "digits of either case";
    EXPECT_EQ(facts.lookup(DIGEST_B)->id, "tarsel");
    EXPECT_EQ(facts.lookup(""), nullptr) << "editions without facts have no digest either";
    EXPECT_EQ(int_of(*facts.layout("belvan"), "font"), 5);
    EXPECT_EQ(text_of(facts.texts("belvan"), "name"), "OURS");
    // A broken file counts as a missing one here: corrith and quenloe have files but no usable
    // digest.
    EXPECT_THAT(facts.missing(RomRegistry::GEN2), ElementsAre("corrith", "quenloe"));
    EXPECT_THAT(facts.problem("quenloe"),
                HasSubstr("quenloe.json cannot be read: line 3 at '\"layout\": {}' is no"));
    EXPECT_THAT(facts.problem("corrith"), HasSubstr("holds no SHA-1 digest."));
    EXPECT_EQ(facts.lookup(std::string(40, 'c'))->id, "ostrin");
    EXPECT_THAT(facts.problem("miravo"), HasSubstr("MIRAVO.json.txt cannot be read"));
    EXPECT_EQ(facts.problem("falvik"), "") << "a missing file is no fault";
    // An unknown id yields a pointer to an empty record and not null, or this line would crash.
    EXPECT_TRUE(facts.layout("nobody")->empty());
}

TEST(EditionFacts, AreReadAnewAndKeepWhatIsPlayed) {
    Installation here;
    EditionFacts facts(here.folders);
    // This digest comes from no file, so reading the folders again must not drop it.
    facts.add("tarsel", Record{{"sha1", DIGEST_A}});
    here.write(here.user, "belvan", R"({"sha1": ")" + DIGEST_A + R"("})");
    facts.read(here.folders);
    EXPECT_EQ(facts.sha1_for("belvan"), DIGEST_A);
    EXPECT_EQ(facts.sha1_for("tarsel"), DIGEST_A) << "there is no file in its place";

    // The digest of the imported dump is kept apart from the facts. When the file then changes to
    // DIGEST_B, lookup() follows the file while played_sha1() still answers DIGEST_A.
    facts.keep_imported("belvan", DIGEST_A);
    here.write(here.user, "belvan", R"({"sha1": ")" + DIGEST_B + R"("})");
    facts.read(here.folders);
    EXPECT_EQ(facts.lookup(DIGEST_B)->id, "belvan");
    EXPECT_EQ(facts.played_sha1("belvan"), DIGEST_A);
    // An empty file is a broken one and takes the edition's facts away, unlike the absent file of
    // tarsel above. The digest of what is played survives even that.
    here.write(here.user, "belvan", "");
    facts.read(here.folders);
    EXPECT_FALSE(facts.has("belvan"));
    EXPECT_EQ(facts.played_sha1("belvan"), DIGEST_A);
}

TEST(RomVerifier, SaysWhatAFileIs) {
    TemporaryFolder folder;
    const auto path = folder.path() / "dump.vkc";
    const std::string name = text_of_path(path);
    EditionFacts facts;

    EXPECT_EQ(RomVerifier::identify(path, facts).message, "No file at " + name);

    // No facts are loaded yet, so the sizes in the message come from elsewhere than the facts
    // files. A file of none of these sizes gets no digest in the answer.
    write_file(path, "");
    const auto empty = RomVerifier::identify(path, facts);
    EXPECT_EQ(empty.status, Status::WRONG_SIZE);
    EXPECT_EQ(empty.message,
              "That file is 0 bytes; a supported cartridge is 1048576 bytes or "
              "2097152 bytes or 16777216 bytes.");
    EXPECT_EQ(empty.sha1, "");

    // 2097152 bytes is a supported size, so the contents alone decide from here on.
    const Bytes dump(2097152, 7);
    const std::string sha1 = sha1_of(dump);
    write_file(path, dump);
    // With facts for corrith the advice can set the expected digest beside the one found. Belvan
    // and Quenloe have none and are listed with a hint instead.
    facts.add("corrith", Record{{"sha1", DIGEST_A}});
    const auto unknown = RomVerifier::identify(path, facts);
    EXPECT_EQ(unknown.status, Status::UNKNOWN_ROM);
    EXPECT_EQ(unknown.message, "Unrecognised ROM (sha1 " + sha1 +
                                   "). tavrel supports Tarsel, Miravo, Ostrin, Belvan, Corrith "
                                   "and Quenloe.");
    const std::string advice = RomVerifier::advice(unknown, facts, folder.folders());
    EXPECT_THAT(advice, HasSubstr("(sha1 " + sha1 + ")"));
    EXPECT_THAT(advice, HasSubstr("corrith.json " + DIGEST_A));
    EXPECT_THAT(advice, HasSubstr("workbench facts"));
    EXPECT_THAT(advice, testing::ContainsRegex("\nbelvan.json if .*bird.*\nquenloe.json if "));
    EXPECT_FALSE(RomFile::open_verified(path, facts)) << "the right size is not enough";

    // The digest now matches an edition of another size, 16777216 bytes against the 2097152 of the
    // dump, so the facts are blamed and not the file.
    facts.add("falvik", Record{{"sha1", sha1}});
    const auto misplaced = RomVerifier::identify(path, facts);
    EXPECT_EQ(misplaced.status, Status::WRONG_FACTS);
    EXPECT_THAT(misplaced.message, HasSubstr("but Falvik has 16777216 bytes"));
    // Two editions now claim one digest. That is reported even though quenloe alone would fit the
    // size.
    facts.add("quenloe", Record{{"sha1", sha1}});
    EXPECT_THAT(RomVerifier::identify(path, facts).message,
                HasSubstr("quenloe.json and falvik.json name the same dump"));

    // Drops the rival claims; with falvik still there the dump would stay ambiguous.
    facts = {};
    facts.add("quenloe", Record{{"sha1", sha1}});
    const auto known = RomVerifier::identify(path, facts);
    EXPECT_EQ(known.status, Status::OK);
    EXPECT_EQ(known.id, "quenloe");
    EXPECT_EQ(known.message, "Quenloe (USA/Europe Rev 1)");
    const auto rom = RomFile::open_verified(path, facts);
    ASSERT_TRUE(rom);
    EXPECT_EQ(rom->id(), "quenloe");
    EXPECT_EQ(rom->sha1(), sha1);
    EXPECT_EQ(rom->size(), 2097152);
}

TEST(RomVerifier, SeesWhatMadeADumpTooLongOrTooShort) {
    TemporaryFolder folder;
    const auto path = folder.path() / "my game.bin";
    Bytes dump(1 << 20);
    // Size code 5 declares 32 KiB doubled five times, 1048576 bytes, which is exactly the length
    // of this dump.
    dump[RomHeader::ROM_SIZE_CODE] = 5;
    // The size code is among the bytes summed, so it has to be set before the checksum is
    // computed.
    dump[RomHeader::HEADER_CHECKSUM] =
        static_cast<std::uint8_t>(RomHeader::compute_header_checksum(RomFile::from_bytes(dump)));
    const auto said_of = [&](std::size_t front, std::size_t size) {
        // Zeros come first, as many as front says, then the dump; resize() cuts the end off or
        // fills it up with zeros. With 512 and WHOLE + 512 nothing is cut or added.
        Bytes file(front);
        file.insert(file.end(), dump.begin(), dump.end());
        file.resize(size);
        write_file(path, file);
        return RomVerifier::identify(path, {}).message;
    };
    constexpr std::size_t WHOLE = 1 << 20;
    EXPECT_THAT(said_of(512, WHOLE + 512), HasSubstr("put 512 bytes in front of it"));
    EXPECT_THAT(said_of(0, 700000), HasSubstr("has 1048576 bytes: the file was cut short"));
    EXPECT_THAT(said_of(0, WHOLE + 40), HasSubstr("something else behind it"));
    // 2097152 bytes is a supported size by itself, yet the header declares half as much, and the
    // header's word counts.
    EXPECT_THAT(said_of(0, 2 * WHOLE), HasSubstr("something else behind it"));
    EXPECT_THAT(said_of(0, WHOLE), HasSubstr("Unrecognised")) << "nothing is wrong with it";
    // Seven bytes in front put the header where it is not found, so the message falls back to the
    // list of sizes.
    EXPECT_THAT(said_of(7, 700000), testing::EndsWith("16777216 bytes."));
    // These first four bytes open a ZIP archive.
    write_file(path, "PK\x03\x04...");
    EXPECT_THAT(RomVerifier::identify(path, {}).message, testing::EndsWith("unpack it first."));
}

TEST(RomVerifier, ListsDumpsByTheirExtension) {
    TemporaryFolder folder;
    // The files are made out of order and one extension is in capitals, and the list must still
    // come out sorted. The bare name vk has no extension and does not count.
    for (const char* name : {"b.VKC", "a.vk", "notes.txt", "vk"}) {
        write_file(folder.path() / name, "");
    }
    make_folder(folder.path() / "folder.vka");
    EXPECT_THAT(RomVerifier::candidates_in(folder.path()),
                ElementsAre(folder.path() / "a.vk", folder.path() / "b.VKC"));
    EXPECT_THAT(RomVerifier::candidates_in(folder.path() / "nowhere"), IsEmpty());
}

} // namespace
} // namespace tavrel
