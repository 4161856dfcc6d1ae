#include "cartridge_kit/gen2/graphics/screen_pictures.h"
#include "cartridge_kit/gen2/texts/spoken_texts.h"
#include "cartridge_kit/terminators.h"

namespace tavrel {

namespace {

/// Puts texts somewhere in the cartridge, for stubs to lead there.
void place_texts(Gen2Kit& kit, const std::string& topic, const std::vector<SpokenText>& texts) {
    KitBlock said;
    for (const SpokenText& text : texts) {
        said.mark(topic + text.name);
        said.add(kit.text(text.text));
    }
    kit.place(topic, std::move(said));
}

// The PC: two menus of rows, lists of the rows that each shows at a time, and stubs between them.

constexpr std::size_t PC_TEXTS[] = {105, 261, 466,  598,  603,  608,  717,  884,
                                    889, 894, 1069, 1074, 1079, 1084, 1089, 1094};
constexpr std::size_t PLAYERS_MENU = 360;

KitBlock pc_menu(Gen2Kit& kit, const std::vector<SpokenText>& rows,
                 std::initializer_list<std::initializer_list<int>> lists) {
    constexpr std::string_view PLAYER = "<PLAYER>";
    constexpr int PLAYER_CODE = 0x52;
    KitBlock menu;
    for (const SpokenText& row : rows) {
        std::string_view text = row.text;
        if (text.starts_with(PLAYER)) {
            menu.add(PLAYER_CODE);
            text.remove_prefix(PLAYER.size());
        }
        menu.add(kit.string(text));
    }
    for (const std::initializer_list<int> list : lists) {
        menu.add(static_cast<int>(list.size()));
        menu.add(list);
        menu.add(END_OF_LIST);
    }
    return menu;
}

void write_pc(Gen2Kit& kit, SpokenTexts& services) {
    // Before the player has the index, then before the hall of fame, then after it.
    const KitBlock menu =
        pc_menu(kit, services.take("pc rows", 5), {{1, 0, 4}, {1, 0, 2, 4}, {1, 0, 2, 3, 4}});
    // In a centre, then at home. Lists count the last two rows the other way round.
    const KitBlock players =
        pc_menu(kit, services.take("players pc rows", 7), {{0, 1, 2, 3, 5}, {0, 1, 2, 3, 4, 6}});
    if (menu.size() > PC_TEXTS[0] || PLAYERS_MENU + players.size() > PC_TEXTS[2]) {
        kit.complain("The rows of the PC's menus are too long.");
    }
    const std::string topic = "services.pc.";
    const std::vector<SpokenText> texts = services.take("pc", std::size(PC_TEXTS));
    place_texts(kit, topic, texts);
    KitBlock pc = menu;
    for (std::size_t i = 0; i < texts.size(); ++i) {
        if (pc.size() < PLAYERS_MENU && PC_TEXTS[i] > PLAYERS_MENU) {
            pc.fill_to(PLAYERS_MENU);
            pc.add(players);
        }
        pc.fill_to(PC_TEXTS[i]);
        pc.add_text_stub(topic + texts[i].name);
    }
    kit.place("@vellcenter_pc", std::move(pc));
}

/// How many creatures a player may have caught for each thing that the professor says, and what is
/// heard with it.
struct Rating {
    int up_to, sound;
};
constexpr Rating RATINGS[] = {
    {9, 1},     {19, 1},    {34, 9},    {49, 9},    {64, 0},    {79, 0},    {94, 10},
    {109, 10},  {124, 148}, {139, 148}, {154, 148}, {169, 152}, {184, 152}, {199, 152},
    {214, 153}, {229, 153}, {239, 153}, {248, 153}, {255, 153},
};

void write_ratings(Gen2Kit& kit, SpokenTexts& services) {
    constexpr int STUB = 5, BEFORE = 3, AFTER = 1; // what he says before the rating and after it
    const std::string topic = "services.hollick.", stubs = "services.hollick.stubs";
    KitBlock table;
    for (int i = 0; const Rating& rating : RATINGS) {
        table.add(rating.up_to);
        table.add_word(rating.sound);
        table.add_near(stubs, (BEFORE + i++) * STUB);
    }
    table.mark(stubs);
    const std::vector<SpokenText> texts =
        services.take("hollick", BEFORE + std::size(RATINGS) + AFTER);
    place_texts(kit, topic, texts);
    for (const SpokenText& text : texts) {
        table.add_text_stub(topic + text.name);
    }
    kit.place("@hollick_ratings", std::move(table));
}

} // namespace

void write_services(Gen2Kit& kit) {
    SpokenTexts services(kit, "services.txt");
    write_pc(kit, services);
    write_ratings(kit, services);
    services.close();
    write_index_pictures(kit);
    write_pack_pictures(kit);
    write_pc_pictures(kit);
}

} // namespace tavrel
