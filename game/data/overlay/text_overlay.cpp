/*
 * Keeps the texts that mods put in place of others, in a map of runs that each map names to an
 * owner and a text. patch() adds or changes an entry, resolve() and owner_of() look one up through
 * find(), and clear_owner() takes out all that one mod put in. A run stays in the map only while
 * it has entries, and is_empty() rests on that. Each successful change raises the revision, from
 * which a reader can tell that texts fetched earlier may be stale.
 */
#include "game/data/overlay/text_overlay.h"

namespace tavrel {

Record TextPatchResult::to_record() const {
    Record record = Result::to_record();
    // A refused patch leaves both names empty, so they are left out of the record; the failure's
    // detail carries them.
    if (ok) {
        record["run"] = run;
        record["name"] = name;
    }
    return record;
}

TextPatchResult Gen2TextOverlay::patch(std::string_view run, std::string_view name,
                                       std::string_view owner, std::string_view text) {
    const auto refusal = [&](const char* reason) {
        std::string detail(run);
        detail += ' ';
        detail += name;
        return TextPatchResult{Result::failure(reason, std::move(detail)), {}, {}};
    };
    if (run.empty() || name.empty()) {
        return refusal("invalid_text_key");
    }
    if (text.empty()) {
        return refusal("empty_text");
    }
    if (text.size() > MAX_TEXT) {
        return refusal("text_too_long");
    }
    // From here the maps are touched, so the checks above must stay in front. A refusal below
    // leaves no trace either: it needs an existing entry, so neither the run nor the name was new.
    Run& texts = runs_[std::string(run)];
    const auto [place, is_new] = texts.try_emplace(std::string(name));
    // The owner may replace its own text as often as it likes; only another mod is turned away.
    if (!is_new && place->second.owner != owner) {
        return refusal(refusals::DUPLICATE_TEXT);
    }
    place->second = {std::string(owner), std::string(text)};
    ++revision_;
    return {Result::success(), std::string(run), std::string(name)};
}

std::string Gen2TextOverlay::resolve(std::string_view run, std::string_view name,
                                     std::string base) const {
    // An empty base skips the search, so a replacement cannot bring up a text where there was
    // none.
    const Replacement* const found = base.empty() ? nullptr : find(run, name);
    return found ? found->text : base;
}

const Gen2TextOverlay::Replacement* Gen2TextOverlay::find(std::string_view run,
                                                          std::string_view name) const {
    const auto texts = runs_.find(run);
    if (texts == runs_.end()) {
        return nullptr;
    }
    const auto found = texts->second.find(name);
    return found == texts->second.end() ? nullptr : &found->second;
}

std::string Gen2TextOverlay::owner_of(std::string_view run, std::string_view name) const {
    const Replacement* const found = find(run, name);
    return found ? found->owner : std::string();
}

void Gen2TextOverlay::clear_owner(std::string_view owner) {
    for (auto& [run, texts] : runs_) {
        std::erase_if(texts, [owner](const auto& entry) { return entry.second.owner == owner; });
    }
    // Runs that lost their last text must go too, or is_empty() would still report texts.
    std::erase_if(runs_, [](const auto& entry) { return entry.second.empty(); });
    ++revision_;
}

void Gen2TextOverlay::reset() {
    runs_.clear();
    ++revision_;
}

} // namespace tavrel
