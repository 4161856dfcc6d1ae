/*
 * Pairs a movie with the page that draws it, and gives back an empty film when the data has no
 * such page. The opening has two candidates, tried in a fixed order.
 */
#include "game/world/cutscenes/boot_films.h"

#include "game/data/game_data.h"
#include "game/data/graphics/battle_anim_data.h"
#include "game/world/cutscenes/belvan_corrith_intro.h"
#include "game/world/cutscenes/intro_movie.h"
#include "game/world/cutscenes/kestrune_presents.h"

namespace tavrel {

namespace {

/// Without its page a movie is not shown at all.
template <typename ShownMovie, typename Page, typename... Made>
BootFilm film(std::shared_ptr<Page> page, const Made&... made) {
    if (!page) {
        return {};
    }
    auto movie = std::make_unique<ShownMovie>(made...);
    // The movie lives on the heap, so this reference stays good when its pointer is moved below.
    // The picture function must not be called once the movie is destroyed.
    const ShownMovie& shown = *movie;
    return {std::move(movie), [page, &shown] { return page->picture(shown.view()); }};
}

} // namespace

BootFilm studio_film(const GameData& data) {
    return film<Gen2KestrunePresents, Gen2KestrunePresentsPage>(
        Gen2KestrunePresentsPage::from_data(data), data.id(),
        Wave(data.animations().battle_anim_sine()));
}

BootFilm opening_film(const GameData& data) {
    const Wave wave(data.animations().battle_anim_sine());
    BootFilm first_two = film<Gen2BelvanCorrithIntro, Gen2BelvanCorrithIntroPage>(
        Gen2BelvanCorrithIntroPage::from_data(data), &data, wave);
    // Moved, because the unique_ptr inside cannot be copied. The second candidate is only built
    // when the first has no movie.
    return first_two.movie ? std::move(first_two)
                           : film<Gen2IntroMovie, Gen2IntroMoviePage>(
                                 Gen2IntroMoviePage::from_data(data), &data, wave);
}

} // namespace tavrel
