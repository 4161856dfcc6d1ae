#pragma once

#include <functional>

#include "game/rom/edition_facts.h"
#include "game/save/mod_content.h"
#include "game/save/save_store.h"

namespace tavrel {

/// The stored slots as the game session asks for them: by edition.
class StoredSlots : public SaveSlots {
public:
    /// All of it lives longer. `open` gives an imported cartridge, or null.
    StoredSlots(Gen2SaveStore& store, const EditionFacts& facts,
                std::function<std::shared_ptr<const GameData>(const std::string&)> open)
        : store_(store), facts_(facts), open_(std::move(open)) {}

    std::shared_ptr<Gen2SaveData> load(const std::string& game_id, int slot) override {
        const auto data = open_(game_id);
        return data ? store_.load_unsettled(slot, *data).save : nullptr;
    }

    void settle(Gen2SaveData& save) override {
        if (const auto data = open_(save.game_id)) {
            ModContent::settle(save, *data);
        }
    }

    int bump_reset_count(const std::string& game_id, int slot) override {
        return store_.bump_reset_count({game_id, facts_.played_sha1(game_id)}, slot);
    }

private:
    Gen2SaveStore& store_;
    const EditionFacts& facts_;
    std::function<std::shared_ptr<const GameData>(const std::string&)> open_;
};

} // namespace tavrel
