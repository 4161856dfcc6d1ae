/*
 * Runs the moving title picture over several imported cartridges: it must show without lettering,
 * keep its pace, start its music once and stop when hidden. Jukebox stands in for the sound and
 * counts the songs.
 */
#include "game/launcher/shelf/title_backdrop.h"

#include <gtest/gtest.h>

#include "cartridge_kit/imported_cartridge.h"
#include "test_game/test_game.h"

namespace tavrel {
namespace {

/// Whose players tell how often they have played music.
struct Jukebox : SilentPort {
    // Counts into the Jukebox that made it, which therefore has to outlive it. Sounds other than
    // music add 0.
    struct Player : SilentPort {
        explicit Player(int& songs) : songs_(songs) {}
        SoundResult play(const Sound& sound) override {
            songs_ += sound.kind == SoundKind::MUSIC;
            return {};
        }
        bool music_playing() const override { return true; }

    private:
        int& songs_;
    };
    std::unique_ptr<SoundPort> new_player() override { return std::make_unique<Player>(songs); }
    int songs = 0;
};

TEST(TitleBackdrop, ShowsTheSceneryAloneWithItsMusic) {
    for (const char* id : {"quenloe", "corrith", "tarsel", "ostrin"}) {
        SCOPED_TRACE(id);
        const TestGame game(imported_cartridge(id));
        // Points to the game without owning it, so game has to outlive data.
        const std::shared_ptr<const GameData> data(std::shared_ptr<void>(), &*game);
        Jukebox jukebox;
        TitleBackdrop backdrop(&jukebox);
        const SharedPicture first = backdrop.show(data);
        ASSERT_TRUE(first);
        EXPECT_EQ(first->at(80, 40), first->at(0, 0)) << "the lettering has gone";
        EXPECT_EQ(first->at(80, 140), first->at(0, 140)) << "and the small print";
        EXPECT_EQ(backdrop.advance(0.01), nullptr) << "too soon for a frame";
        bool moves = false;
        // Four seconds in steps of 0.02, each of which has to bring a picture.
        for (int i = 0; i < 200; ++i) {
            moves |= *backdrop.advance(1.0 / 50) != *first;
        }
        EXPECT_TRUE(moves);
        EXPECT_EQ(jukebox.songs, 1);
        const SharedPicture after_a_pause = backdrop.advance(600);
        EXPECT_EQ(backdrop.advance(0.01), nullptr) << "it does not race after the time";
        EXPECT_EQ(*backdrop.show(data), *after_a_pause) << "what runs already goes on";
        backdrop.hide();
        EXPECT_EQ(backdrop.advance(1), nullptr);
    }
    // A game built without an imported cartridge has no title to show, which gives null.
    const TestGame old = TestGameBuilder("tarsel").build();
    EXPECT_EQ(TitleBackdrop(nullptr).show({std::shared_ptr<void>(), &*old}), nullptr);
}

} // namespace
} // namespace tavrel
