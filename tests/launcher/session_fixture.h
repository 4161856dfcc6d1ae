/*
 * Gives a page a running Gen2GameRuntime over the game and save of SaveFixture. The runtime's
 * parts are members declared above it, because it is built from them, and its loader hands out the
 * fixture's own game whatever string it is called with.
 */
#pragma once

#include "game/launcher/root/question_sheet.h"
#include "services/game_runtime.h"
#include "tests/save/save_fixture.h"

namespace tavrel {

/// The save of the fixture below in a running program, for pages that show saves.
struct SessionFixture : SaveFixture {
    explicit SessionFixture(TestGame made = small_game("quenloe")) : SaveFixture(std::move(made)) {
        facts.add(game->id(), {{"sha1", game->sha1()}});
    }

    // The empty owner makes this pointer count and delete nothing: the game stays the fixture's,
    // and no copy may outlive it.
    std::shared_ptr<GameData> shared() const {
        return std::shared_ptr<GameData>(std::shared_ptr<void>(), &*game);
    }

    Launch launch{{}, {}, false};
    Folders folders{folder.path()};
    EditionFacts facts;
    Gen2OptionsStore settings{folders};
    ActiveRules in_force;
    ModHooks mods;
    SaveSlots saves;
    DeferredCalls deferred;
    App app{deferred};
    Gen2GameRuntime session{{launch,
                             folders,
                             facts,
                             log,
                             settings,
                             in_force,
                             mods,
                             saves,
                             app,
                             nullptr,
                             [this](const std::string&) { return shared(); },
                             {}}};
    std::unique_ptr<QuestionSheet> sheet;
};

} // namespace tavrel
