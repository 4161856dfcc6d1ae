#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <string_view>

#include "game/core/record.h"
#include "game/core/result.h"

namespace tavrel {

namespace refusals {
inline constexpr char DUPLICATE_TEXT[] = "duplicate_text";
} // namespace refusals

/// How a replacement was taken.
struct TextPatchResult : Result {
    std::string run, name;

    /// As mods see it.
    Record to_record() const;
};

/// The words that mods put in place of the cartridge's texts, named by run and name. The texts of
/// maps are the run "world", named by Gen2WorldScript::pointer_key(). One mod owns each
/// replacement.
class Gen2TextOverlay {
public:
    static constexpr std::string_view RUN_WORLD = "world";
    static constexpr std::size_t MAX_TEXT = 10'000; ///< bytes; somebody has to read to its end

    TextPatchResult patch(std::string_view run, std::string_view name, std::string_view owner,
                          std::string_view text);

    /// The text to show. A text that the cartridge lacks stays empty.
    std::string resolve(std::string_view run, std::string_view name, std::string base) const;

    /// Empty if nobody replaced the text.
    std::string owner_of(std::string_view run, std::string_view name) const;

    void clear_owner(std::string_view owner);
    void reset();
    bool is_empty() const { return runs_.empty(); }

    /// Rises with every change.
    std::int64_t revision() const { return revision_; }

private:
    struct Replacement {
        std::string owner, text;
    };
    using Run = std::map<std::string, Replacement, std::less<>>;

    const Replacement* find(std::string_view run, std::string_view name) const;

    std::map<std::string, Run, std::less<>> runs_;
    std::int64_t revision_ = 0;
};

} // namespace tavrel
