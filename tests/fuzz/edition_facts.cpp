/*
 * Reads any bytes twice: as JSON facts of an edition, if they parse to an object, and as a
 * cartridge whose header is described.
 */
#include "game/rom/edition_facts.h"

#include "game/core/json.h"
#include "game/rom/rom_file.h"
#include "game/rom/rom_header.h"
#include "tests/fuzz/fuzz.h"

namespace tavrel {

std::vector<Bytes> fuzz_seeds() {
    constexpr std::string_view FACTS =
        R"({"sha1": "0123456789abcdef0123456789abcdef01234567", "layout": {"font": 1e3}, "texts": []})";
    // The second seed is a row of the letter A, which is no JSON, so it reaches only the header.
    return {Bytes(FACTS.begin(), FACTS.end()), Bytes(0x150, 0x41)};
}

} // namespace tavrel

using namespace tavrel;

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size) {
    const ByteView input{data, size};
    if (const auto value = parse_json(text_of_bytes(input)); value && value->is_object()) {
        EditionFacts facts;
        // What add() answers must agree with what has() finds afterwards.
        demand(facts.add("belvan", value->get_object()) == facts.has("belvan"));
        facts.texts("belvan");
    }
    RomHeader::parse(RomFile::from_bytes(Bytes(input.begin(), input.end()))).describe();
    return 0;
}
