/*
 * Unpacks the compressed pictures of a dump into atlases with one slot per picture. import_pics
 * fills the species' fronts and backs in one pass, then the trainers, then the few single pictures
 * of the layout. PictureReader puts a picture into its slot, and keep writes the atlas once its
 * count is full. The first album that falls short ends the step, so later albums are not begun.
 */
#include "game/gen1/importer/import_steps.h"
#include "game/gen1/layout/editions.h"
#include "game/gen1/layout/field/events.h"
#include "game/gen1/layout/offsets.h"
#include "game/gen1/layout/trainers.h"
#include "game/import/codecs/gen1_sprite_codec.h"
#include "game/import/codecs/vell_tiles.h"

namespace tavrel::Gen1Import {

using namespace Gen1Layout;

namespace {

/// Pictures of one kind, all of which must be there.
struct Album {
    const char* name;
    int pictures;
    Atlas atlas;

    Album(const char* album, int cell_tiles, int count)
        : name(album), pictures(count), atlas(VellTiles::new_atlas(cell_tiles, count)) {}
};

/// Reads the compressed pictures of a dump.
class PictureReader {
public:
    explicit PictureReader(const RomFile& rom) : rom_(rom) {}

    /// Puts a picture into its slot at its own size. Answers how many bytes it takes; 0 if it is
    /// broken, which leaves the slot empty.
    int place(int offset, Album& album, int slot) {
        // A negative offset takes the same path as a broken picture: no tiles, an empty slot and
        // the answer 0.
        const Bytes tiles = offset < 0 ? Bytes() : codec_.decompress(rom_.bytes(), offset);
        if (tiles.empty()) {
            return 0;
        }
        // Columns, rows and consumed bytes belong to the codec's last decompress call, so they
        // must be read before the next picture is unpacked.
        VellTiles::blit_pic(VellTiles::decode_pic(tiles, codec_.columns(), codec_.rows()),
                            album.atlas, slot);
        return codec_.consumed();
    }

private:
    const RomFile& rom_;
    Gen1SpriteCodec codec_;
};

/// Each album on its own: a refusal names the facts that were read last, and so those of its album.
bool keep(Gen1Job& job, const Album& album) {
    // One empty slot is enough to refuse the whole album, because the count must match exactly.
    // This is why callers may ignore what place returns.
    if (album.atlas.decoded != album.pictures) {
        job.fail("Could not decode every picture.");
        return false;
    }
    job.write_atlas(album.name, album.atlas.pixels, VellTiles::atlas_record(album.atlas));
    return !job.failed();
}

} // namespace

LongStep import_pics(Gen1Job& job) {
    // The coroutine keeps references into the job across its pauses, so the job must outlive it.
    const LayoutProfile& layout = job.layout;
    PictureReader reader(job.rom);

    Album front("front", FRONTPIC_MAX_TILES, SPECIES_COUNT);
    Album back("back", BACKPIC_TILES, SPECIES_COUNT);
    // The list is changed here and handed back by job.keep after the loop. The species must
    // therefore have been imported before.
    List all = job.kept(RomCache::SPECIES);
    for (Value& entry : all) {
        Record& species = entry.as_object();
        const int number = small_int_of(species, "number");
        const Record& offsets = record_of(species, "pic_offsets");
        // Species numbers start at 1 and slots at 0, so number 25 goes to slot 24 in both albums.
        reader.place(small_int_of(offsets, "back"), back, number - 1);
        const int front_bytes = reader.place(small_int_of(offsets, "front"), front, number - 1);
        species["front_bytes"] = front_bytes; // which may move `offsets`
        job.progress("pics", number, SPECIES_COUNT);
        co_await job.pause();
    }
    job.keep(RomCache::SPECIES, std::move(all));

    for (const Album* const album : {&front, &back}) {
        if (!keep(job, *album)) {
            co_return;
        }
        co_await job.pause();
    }

    Album trainers("trainers", TRAINER_PIC_TILES, TRAINER_CLASS_COUNT);
    // Trainer classes count from 1 as well, so class 1 fills slot 0.
    for (int number = 1; number <= TRAINER_CLASS_COUNT; ++number) {
        reader.place(trainer_pic_offset(job.rom, layout, number), trainers, number - 1);
    }
    if (!keep(job, trainers)) {
        co_return;
    }
    co_await job.pause();

    std::vector<const LayoutNumber*> backs;
    for (const Backpic& pic : PLAYER_BACKPICS) {
        // Places that the edition does not have are left out before the album is sized. With one
        // place above 0 the album expects one picture, and a missing one cannot make keep refuse
        // it.
        if (layout.*pic.place > 0) {
            backs.push_back(&(layout.*pic.place));
        }
    }
    const struct {
        const char* name;
        int cell_tiles;
        std::vector<const LayoutNumber*> pictures;
    } albums[] = {
        {"player_back", BACKPIC_TILES, backs},
        {"player_front",
         FRONTPIC_MAX_TILES,
         {&layout.pic_player_front, &layout.pic_shrink_1, &layout.pic_shrink_2}},
        {"special_front",
         FRONTPIC_MAX_TILES,
         {&layout.pic_fossil_domeliskar, &layout.pic_fossil_pterask, &layout.pic_ghost}},
    };
    for (const auto& [name, cell_tiles, pictures] : albums) {
        Album album(name, cell_tiles, static_cast<int>(pictures.size()));
        // The slot is the position in the list, so reordering the offsets reorders the atlas.
        for (int slot = 0; const LayoutNumber* const offset : pictures) {
            reader.place(*offset, album, slot++);
        }
        if (!keep(job, album)) {
            co_return;
        }
        co_await job.pause();
    }
}

} // namespace tavrel::Gen1Import
