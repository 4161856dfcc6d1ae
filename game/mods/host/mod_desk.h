#pragma once

#include <algorithm>
#include <functional>
#include <map>
#include <set>
#include <string>
#include <utility>
#include <vector>

#include "game/core/result.h"

namespace tavrel {

enum class ContentKind;

/// What the parts of the mod host share: for which cartridge mods are loaded, and what has gone
/// wrong with them since they were last looked for.
struct ModDesk {
    static constexpr std::size_t ENOUGH = 1000; ///< lines of each kind, for each mod

    std::string target_game;
    List failures;

    int generation() const;

    /// Notes a refusal for the lists that the user sees, once however often it comes, and gives it
    /// back.
    Result refuse(const std::string& mod, const Result& refusal);

    /// Notes in the log, once, what is no refusal but helps the mod's author.
    void advise(const std::string& mod, const std::string& advice);
    std::function<void(const std::string& mod, const std::string& advice)> log;
    std::map<std::string, std::set<std::string>> advised; ///< by mod

    /// Run and name of each text that a mod gave other words; looked at with the next cartridge.
    std::set<std::pair<std::string, std::string>> patched_texts;

    /// Rows that were changed during play; looked at with the next frame.
    std::set<std::pair<ContentKind, std::int64_t>> changed_rows;
};

/// What mods have registered, in that order. Every entry knows its mod, so that a mod that fails
/// takes everything along.
template <typename T>
struct ModRegistry {
    struct Entry {
        std::string id, mod;
        T what;
    };
    /// Go through a copy where you ask them: meanwhile a mod may register more.
    std::vector<Entry> entries;

    const T* find(const std::string& id) const {
        const auto entry = std::ranges::find(entries, id, &Entry::id);
        return entry == entries.end() ? nullptr : &entry->what;
    }
    void add(const std::string& mod, const std::string& id, T what) {
        entries.push_back({id, mod, std::move(what)});
    }
    void drop_mod(const std::string& mod) {
        std::erase_if(entries, [&](const Entry& entry) { return entry.mod == mod; });
    }
};

} // namespace tavrel
