#pragma once

#include <gtest/gtest.h>

#include "game/core/files/archive.h"
#include "game/core/files/digest.h"
#include "game/core/files/files.h"
#include "game/core/files/folders.h"
#include "game/import/cache/rom_cache.h"
#include "game/rom/edition_facts.h"
#include "game/rom/rom_import.h"
#include "game/rom/rom_registry.h"

namespace tavrel {

/// Imports in three steps; what the dump begins with says how it ends.
class ThreeSteps : public ImportTask {
public:
    ThreeSteps(const Folders& folders, RomFile rom, Progress progress)
        : rom_(std::move(rom)),
          cache_(RomCache::directory_for(folders, rom_.id(), rom_.sha1())),
          progress_(std::move(progress)) {}

    bool step() override {
        if (done_ == 0) {
            cache_.clear();
            cache_.prepare();
            cache_.write_json("pics.json", List{});
        }
        progress_("world_maps", ++done_, 3);
        if (done_ < 3) {
            return true;
        }
        const bool sound = rom_.u8(0) != 'f';
        if (sound) {
            cache_.write_json(RomCache::MANIFEST,
                              Record{{"format_version", RomCache::FORMAT_VERSION},
                                     {"game_id", rom_.id()},
                                     {"sha1", rom_.sha1()},
                                     {"complete", true}});
        }
        result_ = {{"ok", sound}, {"species", 251}, {"message", "Could not write maps."}};
        if (!sound) {
            result_["also_refused"] = List{"A name is another one."};
        }
        return false;
    }
    const Record& result() const override { return result_; }

private:
    RomFile rom_;
    RomCache cache_;
    Progress progress_;
    int done_ = 0;
    Record result_;
};

/// Dumps that hold next to nothing, in a folder of their own, and an import that takes them.
struct TestDumps {
    /// What a dump begins with whose import fails in the middle.
    static constexpr const char* FAILS = "fails";

    TestDumps() {
        write("belvan", 2 << 20, "belvan");
        write("corrith", 2 << 20, "corrith");
        write("falvik", 16 << 20, "Falvik");
    }

    std::filesystem::path dump(const std::string& name) const {
        return folder.path() / (name + ".vkc");
    }

    /// A dump with the name of an edition becomes that edition's.
    void write(const std::string& name, int size, const std::string& text) {
        Bytes bytes(static_cast<std::size_t>(size));
        std::ranges::copy(text, bytes.begin());
        EXPECT_TRUE(write_file(dump(name), bytes, Flush::LATER).ok);
        facts.add(name, {{"sha1", sha1_of(bytes)}});
    }

    /// What a mod runs that does nothing.
    static constexpr std::string_view IDLE_SCRIPT = "return {register = function() end}";

    /// Such a mod, called "lamp", as somebody downloads it.
    std::filesystem::path pack_mod(const std::string& version) const {
        const std::string manifest = R"({"id": "lamp", "name": "Lamp", "api_version": 60,)"
                                     R"( "entry": "main.lua", "version": ")" +
                                     version + "\"}";
        std::filesystem::path zip = folder.path() / "lamp.zip";
        ArchiveWriter writer(zip);
        EXPECT_TRUE(writer.add("mod.json", Bytes(manifest.begin(), manifest.end())));
        EXPECT_TRUE(writer.add("main.lua", Bytes(IDLE_SCRIPT.begin(), IDLE_SCRIPT.end())));
        EXPECT_TRUE(writer.finish());
        return zip;
    }

    static RomImport import_into(const Folders& folders) {
        return RomImport({{RomRegistry::GEN2, [](const RomFile&) { return Result::success(); },
                           [&folders](const RomFile& rom, ImportTask::Progress progress) {
                               return std::make_unique<ThreeSteps>(folders, rom,
                                                                   std::move(progress));
                           }}});
    }

    TemporaryFolder folder;
    EditionFacts facts;
};

} // namespace tavrel
