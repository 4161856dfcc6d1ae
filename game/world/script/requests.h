#pragma once

#include <map>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "game/data/records/map_place.h"
#include "game/world/script/battle_request.h"

/// What scripts ask of the rest of the game: battles, shops, screens, sounds. Each stops its script
/// until somebody answers; runtime_request.h tells how.
namespace tavrel::requests {

struct Battle {
    static constexpr std::string_view NAME = "battle_requested";
    BattleSetup setup;
};

struct CatchTutorial {
    static constexpr std::string_view NAME = "catch_tutorial_requested";
    BattleSetup setup;
};

/// A trainer who saw the player walks up.
struct TrainerApproach {
    static constexpr std::string_view NAME = "trainer_approach_requested";
    int object_index = -1;
    int distance = 0;
    Cell direction;
    static void fields(auto& self, auto&& field) {
        field("object_index", self.object_index), field("distance", self.distance);
        field("direction", self.direction);
    }
};

enum class Sound {
    MUSIC,
    ENCOUNTER_MUSIC,
    MAP_MUSIC,
    MUSIC_FADEOUT,
    CRY,
    SOUND,
    SOUND_WAIT,
    WARP_SOUND,
    SPECIAL_SOUND
};
std::span<const std::string_view> enum_names(Sound);

struct Audio {
    static constexpr std::string_view NAME = "audio_requested";
    Sound kind = Sound::SOUND_WAIT;
    std::optional<int> address = {}; ///< MUSIC, SOUND: a place in the script's bank, else a number
    std::optional<int> music = {}, fade_time = {}; ///< MUSIC_FADEOUT
    std::optional<int> trainer_class = {};         ///< ENCOUNTER_MUSIC
    std::optional<int> species = {};               ///< CRY
    std::optional<int> collision = {};             ///< WARP_SOUND: what the player stands on
    std::optional<int> item = {};                  ///< SPECIAL_SOUND: what was received
    bool restart = false;                          ///< MAP_MUSIC
    bool slow = false;                             ///< CRY
    bool wait = false;                             ///< answer once the sound has ended
    int pause = 0;                                 ///< frames to wait after that
    static void fields(auto& self, auto&& field) {
        field("kind", self.kind), field("address", self.address), field("music", self.music);
        field("fade_time", self.fade_time), field("trainer_class", self.trainer_class);
        field("species", self.species), field("collision", self.collision),
            field("item", self.item);
        field("restart", self.restart), field("slow", self.slow), field("wait", self.wait);
        field("pause", self.pause);
    }
};

/// A creature or an egg as a gift.
struct Gift {
    enum class Kind { NORMAL, EGG, KRELLOP, ODD_EGG };

    static constexpr std::string_view NAME = "mirelk_requested";
    Kind kind = Kind::NORMAL;
    int mirelk = 0, level = 0, item = 0;
    bool starter = false;    ///< becomes the player's recorded starter
    bool party_only = false; ///< not given when the party is full
    bool named = false;      ///< comes with the names below
    bool bare = false;       ///< first generation: joins the party without a word
    std::string nickname, original_trainer;
    std::optional<int> ot_id = {};
    static void fields(auto& self, auto&& field) {
        field("kind", self.kind), field("mirelk", self.mirelk), field("level", self.level);
        field("item", self.item), field("starter", self.starter);
        field("party_only", self.party_only), field("named", self.named);
        field("bare", self.bare);
        field("nickname", self.nickname), field("original_trainer", self.original_trainer);
        field("ot_id", self.ot_id);
    }
};
std::span<const std::string_view> enum_names(Gift::Kind);

/// The creature caught in the contest comes to the party or a box.
struct ContestMon {
    static constexpr std::string_view NAME = "contest_mon_requested";
    static void fields(auto&, auto&&) {}
};

struct SerpeltMoveset {
    static constexpr std::string_view NAME = "serpelt_moveset_requested";
    int moveset = 0;
    static void fields(auto& self, auto&& field) { field("moveset", self.moveset); }
};

/// An exchange with somebody on a map. The species are set only where a mod changed them.
struct Trade {
    static constexpr std::string_view NAME = "trade_requested";
    int trade_id = 0;
    int offered_species = 0, requested_species = 0;
    int party_index = -1; ///< whom the player gives; -1: the first that fits
    static void fields(auto& self, auto&& field) {
        field("trade_id", self.trade_id), field("offered_species", self.offered_species);
        field("requested_species", self.requested_species), field("party_index", self.party_index);
    }
};

struct PartyHeal {
    static constexpr std::string_view NAME = "party_heal_requested";
    static void fields(auto&, auto&&) {}
};

struct DayCare {
    enum class Role { MAN, LADY, OUTSIDE, MON1, MON2 };

    static constexpr std::string_view NAME = "day_care_requested";
    Role role = Role::MAN;
    static void fields(auto& self, auto&& field) { field("role", self.role); }
};
std::span<const std::string_view> enum_names(DayCare::Role);

/// Why a member of the party is to be chosen.
enum class Selection {
    NPC_TRADE,
    OLDER_HAIRCUT,
    YOUNGER_HAIRCUT,
    GROOMING,
    TOBRIXS_GRANDFATHER,
    FLUNDREL_LENGTH,
    PHOTO_STUDIO,
    RETURN_KRELLIE,
    VELL_SEER,
    CHECK_VELL_MAIL,
    NAME_RATER, ///< this one and the next in the first generation
    DAY_CARE,
};
std::span<const std::string_view> enum_names(Selection);

struct PartySelection {
    static constexpr std::string_view NAME = "party_selection_requested";
    Selection routine = Selection::NPC_TRADE;
    std::optional<Trade> trade = {}; ///< NPC_TRADE
    std::vector<std::uint8_t> expected =
        {}; ///< CHECK_VELL_MAIL: the words that the letter must hold
    static void fields(auto& self, auto&& field) {
        field("routine", self.routine), field("trade", self.trade),
            field("expected", self.expected);
    }
};

struct Mart {
    static constexpr std::string_view NAME = "mart_requested";
    int dialog = 0, address = 0;                ///< the way it talks, and its number
    std::optional<std::vector<int>> items = {}; ///< a mod's stock
    std::map<int, int> prices = {};             ///< what it asks for some of them, by item
    static void fields(auto& self, auto&& field) {
        field("dialog", self.dialog), field("address", self.address), field("items", self.items);
        field("prices", self.prices);
    }

    /// Sells what a mod lists: plain numbers, or as the catalogue of checks has them, records with
    /// "item" and perhaps "price".
    void take_stock(const List& goods);
};

struct Elevator {
    static constexpr std::string_view NAME = "elevator_requested";
    int bank = 0, address = 0; ///< of its floors
    static void fields(auto& self, auto&& field) {
        field("bank", self.bank), field("address", self.address);
    }
};

struct PhoneCall {
    static constexpr std::string_view NAME = "phone_call_requested";
    int bank = 0, address = 0; ///< of the caller's name
    static void fields(auto& self, auto&& field) {
        field("bank", self.bank), field("address", self.address);
    }
};

struct SpecialPhoneCall {
    static constexpr std::string_view NAME = "special_phone_call_requested";
    int address = 0; ///< the call's number
    static void fields(auto& self, auto&& field) { field("address", self.address); }
};

struct Pc {
    /// The last three are the first generation's.
    enum class Mode {
        MIRELK_CENTER,
        PLAYERS_HOUSE,
        GEN1_MIRELK_CENTER,
        GEN1_PLAYERS_PC,
        GEN1_TOBRIXS_PC
    };

    static constexpr std::string_view NAME = "pc_requested";
    Mode mode = Mode::MIRELK_CENTER;
    static void fields(auto& self, auto&& field) { field("mode", self.mode); }
};
std::span<const std::string_view> enum_names(Pc::Mode);

struct TownMap {
    static constexpr std::string_view NAME = "town_map_requested";
    int landmark = 0;
    static void fields(auto& self, auto&& field) { field("landmark", self.landmark); }
};

struct NutrelleSelection {
    static constexpr std::string_view NAME = "nutrelle_selection_requested";
    std::string text; ///< stands above the choice
    static void fields(auto& self, auto&& field) { field("text", self.text); }
};

struct MomBankDial {
    enum class Mode { DEPOSIT, WITHDRAW };

    static constexpr std::string_view NAME = "mom_bank_dial_requested";
    Mode mode = Mode::DEPOSIT;
    int saved = 0, held = 0; ///< with her, and in the player's purse
    static void fields(auto& self, auto&& field) {
        field("mode", self.mode), field("saved", self.saved), field("held", self.held);
    }
};
std::span<const std::string_view> enum_names(MomBankDial::Mode);

// The first generation's counters and menus. Its scripts bring along what is shown.

struct Vending {
    struct Drink {
        int item = 0, price = 0;
        bool operator==(const Drink&) const = default;
        static void fields(auto& self, auto&& field) {
            field("item", self.item), field("price", self.price);
        }
    };

    static constexpr std::string_view NAME = "vending_requested";
    std::vector<Drink> rows;
    static void fields(auto& self, auto&& field) { field("rows", self.rows); }
};

struct Prize {
    struct Row {
        int item = 0; ///< the number of a machine, or of a species
        int cost = 0; ///< in coins
        int level = 1;
        bool operator==(const Row&) const = default;
        static void fields(auto& self, auto&& field) {
            field("item", self.item), field("cost", self.cost), field("level", self.level);
        }
    };

    static constexpr std::string_view NAME = "prize_requested";
    int menu = 0; ///< which of the counters
    bool tms = false;
    std::vector<Row> rows;
    static void fields(auto& self, auto&& field) {
        field("menu", self.menu), field("tms", self.tms), field("rows", self.rows);
    }
};

/// A menu that a script places itself; Gen2MartPage draws its windows.
struct ScriptMenu {
    static constexpr std::string_view NAME = "gen1_menu_requested";
    std::string text;
    std::vector<std::vector<int>> grid; ///< rows by column; empty: one column
    int hold_frames = 0;                ///< in which the choice stands before it counts
    bool fast_text = false;
    Record menu; ///< the windows
    static void fields(auto& self, auto&& field) {
        field("text", self.text), field("grid", self.grid);
        field("hold_frames", self.hold_frames), field("fast_text", self.fast_text);
        field("menu", self.menu);
    }
};

struct ScriptList {
    static constexpr std::string_view NAME = "gen1_list_menu_requested";
    std::vector<std::string> rows;
    std::string text;     ///< asked below the list; may be empty
    bool at_once = false; ///< not letter by letter
    static void fields(auto& self, auto&& field) {
        field("rows", self.rows), field("text", self.text), field("at_once", self.at_once);
    }
};

/// A member gets another nickname. The answer's name is empty if it keeps its own.
struct Nickname {
    static constexpr std::string_view NAME = "gen1_nickname_requested";
    int party_index = -1;
    static void fields(auto& self, auto&& field) { field("party_index", self.party_index); }
};

/// The day-care man takes a member, or gives his guest back. Only an accepted one has moved.
struct DayCareMon {
    static constexpr std::string_view NAME = "day_care_mon_requested";
    bool withdraw = false;
    int party_index = -1; ///< who stays there
    static void fields(auto& self, auto&& field) {
        field("withdraw", self.withdraw), field("party_index", self.party_index);
    }
};

/// A page to look at or to be printed; accepted once it is.
struct Printer {
    enum class Page { DIPLOMA, HIGH_SCORE, PORTRAIT };

    static constexpr std::string_view NAME = "printer_requested";
    Page page = Page::DIPLOMA;
    bool preview = false;
    int hi_score = 0;     ///< HIGH_SCORE
    int party_index = -1; ///< PORTRAIT
    static void fields(auto& self, auto&& field) {
        field("page", self.page), field("preview", self.preview);
        field("hi_score", self.hi_score), field("party_index", self.party_index);
    }
};
std::span<const std::string_view> enum_names(Printer::Page);

struct FarellePrize {
    static constexpr std::string_view NAME = "farelle_prize_requested";
    static void fields(auto&, auto&&) {}
};

struct SlotMachine {
    static constexpr std::string_view NAME = "slot_machine_requested";
    int coins = 0;
    bool lucky = false;
    static void fields(auto& self, auto&& field) {
        field("coins", self.coins), field("lucky", self.lucky);
    }
};

struct CardFlip {
    static constexpr std::string_view NAME = "card_flip_requested";
    int coins = 0;
    static void fields(auto& self, auto&& field) { field("coins", self.coins); }
};

/// First generation. The best score is kept in decimal, a digit in four bits.
struct Surfing {
    static constexpr std::string_view NAME = "surfing_minigame_requested";
    int hi_score = 0;
    bool surfing_zumbrel = false; ///< the companion comes along
    bool select_quits = false;
    static void fields(auto& self, auto&& field) {
        field("hi_score", self.hi_score), field("surfing_zumbrel", self.surfing_zumbrel);
        field("select_quits", self.select_quits);
    }
};

struct Swarm {
    static constexpr std::string_view NAME = "swarm_requested";
    int kind = 0;
    MapId map;
    static void fields(auto& self, auto&& field) {
        field("kind", self.kind);
        field("map_group", self.map.group), field("map_number", self.map.number);
    }
};

struct RivalName {
    static constexpr std::string_view NAME = "rival_name_requested";
    std::string default_name;
    static void fields(auto& self, auto&& field) { field("default_name", self.default_name); }
};

struct NameRater {
    static constexpr std::string_view NAME = "name_rater_requested";
    static void fields(auto&, auto&&) {}
};

struct MoveDeleter {
    static constexpr std::string_view NAME = "move_deleter_requested";
    static void fields(auto&, auto&&) {}
};

struct MoveTutor {
    static constexpr std::string_view NAME = "move_tutor_requested";
    int value = 0; ///< as the script numbers the three moves
    int move = 0;
    static void fields(auto& self, auto&& field) {
        field("value", self.value), field("move", self.move);
    }
};

struct GlyvanePuzzle {
    static constexpr std::string_view NAME = "glyvane_puzzle_requested";
    int puzzle = 0;
    static void fields(auto& self, auto&& field) { field("puzzle", self.puzzle); }
};

struct GlyvanePrinter {
    static constexpr std::string_view NAME = "glyvane_printer_requested";
    int caught = 0;
    static void fields(auto& self, auto&& field) { field("caught", self.caught); }
};

struct MapRadio {
    static constexpr std::string_view NAME = "map_radio_requested";
    int station = 0;
    static void fields(auto& self, auto&& field) { field("station", self.station); }
};

struct VelldexEntry {
    static constexpr std::string_view NAME = "velldex_entry_requested";
    int species = 0;
    bool whole = false; ///< first generation: also what is told only of those caught
    static void fields(auto& self, auto&& field) {
        field("species", self.species);
        field("whole", self.whole);
    }
};

struct Diploma {
    static constexpr std::string_view NAME = "diploma_requested";
    bool printing = false;
    static void fields(auto& self, auto&& field) { field("printing", self.printing); }
};

struct PartyPrint {
    static constexpr std::string_view NAME = "party_print_requested";
    int slot = -1;
    static void fields(auto& self, auto&& field) { field("slot", self.slot); }
};

struct QuickSave {
    static constexpr std::string_view NAME = "quick_save_requested";
    static void fields(auto&, auto&&) {}
};

/// The champion's team is recorded and shown, and the credits roll. The script may begin the game
/// anew behind them.
struct HallOfFame {
    static constexpr std::string_view NAME = "hall_of_fame_requested";
    static void fields(auto&, auto&&) {}
};

struct MagnetTrain {
    static constexpr std::string_view NAME = "magnet_train_requested";
    bool to_mercadon = false;
    static void fields(auto& self, auto&& field) { field("to_mercadon", self.to_mercadon); }
};

struct LinkRecord {
    static constexpr std::string_view NAME = "link_record_requested";
    static void fields(auto&, auto&&) {}
};

/// The trade room, the colosseum or the time capsule opens. The partner stands in the link session.
struct LinkRoom {
    static constexpr std::string_view NAME = "link_room_requested";
    int link_mode = 0, connection = 0;
    static void fields(auto& self, auto&& field) {
        field("link_mode", self.link_mode), field("connection", self.connection);
    }
};

} // namespace tavrel::requests
