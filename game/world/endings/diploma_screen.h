#pragma once

#include <memory>

#include "game/core/signal.h"
#include "game/render/host/handheld_screen.h"

namespace tavrel {

class GameData;
struct Gen2SaveMon;
struct Services;
struct VellGameTime;

/// Printers belong to no window: whatever is printed ends at the cartridge's own word that none is
/// connected, with this music.
inline constexpr int PRINTER_MUSIC = 91;
inline constexpr std::string_view NO_PRINTER = "error_2"; ///< the name of that word
void play_printer_music(const Services& services, const GameData& data);

/// The diploma for a whole creature index, to look at or to be printed.
class DiplomaScreen : public HandheldScreen {
public:
    /// Null where the cartridge has none.
    static std::unique_ptr<DiplomaScreen> open(const Services& services, const GameData& data,
                                               std::string_view player, bool printing);

    /// A member of the party, always printed. Null without the printer's word.
    static std::unique_ptr<DiplomaScreen> open_photo(const Services& services, const GameData& data,
                                                     const Gen2SaveMon& mon);

    /// The best ride of the first generation's surfing game, as its score is kept.
    static std::unique_ptr<DiplomaScreen> open_high_score(const Services& services,
                                                          const GameData& data,
                                                          std::string_view player, int digits,
                                                          bool printing);

    /// Turns to the second generation's second page, which tells how long somebody has played.
    void turn_page(const Services& services, const GameData& data, const VellGameTime& played);

    void advance_frame() override {}
    bool handle_button(Button button) override;
    void show(ScreenHost& host) override { host.display({picture_}); }
    std::string_view name() const override { return "diploma"; }

    Signal<> closed;

private:
    DiplomaScreen(const Services& services, SharedPicture picture, bool printing);

    /// Null without a sheet.
    static std::unique_ptr<DiplomaScreen> show_sheet(const Services& services, const GameData& data,
                                                     SharedPicture sheet, bool printing);

    SharedPicture picture_;
    bool printing_;
};

} // namespace tavrel
