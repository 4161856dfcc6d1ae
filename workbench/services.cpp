/*
 * Draws the service pages of one edition, with invented customers, letters and trades, into a
 * single sheet. The command checks the edition, opens its data and lets an Album collect the
 * pictures; those from screen_pages follow, and all are written as one file. Pages come either as
 * shades that still need a palette, as layered frames, or as finished pictures, and the album
 * brings them all to the last form. A page that the data doesn't offer is left out, which moves
 * the later ones up.
 */
#include "cartridge_kit/imported_cartridge.h"
#include "game/core/result.h"
#include "game/core/text.h"
#include "game/data/creatures/creature_data.h"
#include "game/data/creatures/item_data.h"
#include "game/data/graphics/picture_data.h"
#include "game/data/records/gen2_save_mail.h"
#include "game/data/screens/screen_palette_data.h"
#include "game/data/screens/text_data.h"
#include "game/import/text/gen2_text.h"
#include "game/render/menu/menu_page.h"
#include "game/render/page/creatures/index_page.h"
#include "game/render/page/creatures/move_page.h"
#include "game/render/page/films/diploma_page.h"
#include "game/render/page/naming_page.h"
#include "game/render/page/services/gift_page.h"
#include "game/render/page/services/link_page.h"
#include "game/render/page/services/mail_page.h"
#include "game/render/page/services/mart_page.h"
#include "game/render/page/services/pack_page.h"
#include "game/render/page/services/pc_box_page.h"
#include "game/render/page/services/sign_page.h"
#include "game/render/picture/pic_image.h"
#include "game/rom/rom_registry.h"
#include "game/save/link_record.h"
#include "workbench/command.h"
#include "workbench/film.h"
#include "workbench/screen_pages.h"

namespace tavrel::workbench {

namespace {

// Pages that take a frame style all get the same one. The sheet has six pictures to a row, so the
// seventh begins the second row.
constexpr int FRAME_STYLE = 0, COLUMNS = 6;

/// One picture of each kind of page, as an edition shows it.
class Album {
public:
    // Only a reference is kept: the data has to outlive the album.
    explicit Album(const GameData& data) : data_(data) {}

    // Appends to what is there, so a second call would draw everything twice. The order of the
    // calls is the order on the sheet.
    void collect() {
        counters();
        letters();
        index();
        link();
        naming();
    }
    const std::vector<Picture>& pictures() const { return pictures_; }

private:
    // For pages drawn in shades. Without a palette they get the ink of the menus; letters bring
    // their own.
    void add(const PixelBuffer& shades, const Palette& palette = Gen2MenuPage::ink()) {
        pictures_.push_back(Gen2PicImage::from_indices(shades, palette));
    }
    void add(const ScreenFrame& frame) { pictures_.push_back(flatten(frame)); }

    void counters() {
        // The names are read once from the data, so the shop and the pack show the same two items
        // in that edition's own words.
        const std::string ball = data_.items().item(5).name, potion = data_.items().item(18).name;
        if (const auto page = Gen2MartPage::from_data(data_, FRAME_STYLE)) {
            add(page->mart({.money = 3000,
                            .rows = {{.name = ball, .price = 200}, {.name = potion, .price = 300}},
                            .cursor = 0,
                            .text = "How many?"}));
        }
        if (const auto page = Gen2PackPage::from_data(data_, FRAME_STYLE)) {
            const PackRow rows[] = {{.name = ball, .quantity = 12},
                                    {.name = potion, .quantity = 3},
                                    {.kind = PackRow::Kind::CANCEL}};
            // The pack is drawn twice with the same rows, and only the last argument differs.
            for (const bool female : {false, true}) {
                pictures_.push_back(*page->picture(
                    page->pocket_map(rows, 1, "Restores HP.", data_.texts().pack_pocket_name(0)), 0,
                    female));
            }
        }
        if (const auto page = Gen2PcBoxPage::from_data(data_, FRAME_STYLE)) {
            add(page->draw({.name = "BOX1",
                            .arrows = true,
                            .rows = {{"FIRST"}, {"SECOND"}, {.cancel = true}},
                            .prompt = "Choose a <MRLK>.",
                            .mon = Gen2PcBoxPage::Mon{12, "♂", "FIRST"}}));
        }
        if (const auto page = Gen2MoveScreenPage::from_data(data_, FRAME_STYLE)) {
            pictures_.push_back(page->picture({.species = 1,
                                               .level = 12,
                                               .hp = 20,
                                               .max_hp = 30,
                                               .nickname = "FIRST",
                                               .next = true,
                                               .moves = {{"CUT", 3, 30}, {"SURF", 15, 15}},
                                               .type = "NORMAL",
                                               .description = "Cuts what is thin.",
                                               .power = 50,
                                               .icon = 0}));
        }
        if (const auto page = Gen2SignPage::from_data(data_, FRAME_STYLE)) {
            ScreenFrame frame{160, 144, pixel_of(WHITE), {}};
            // If the place gives no sign, an empty notice is used instead, so there is a layer in
            // either case. The picture box is added after it, and is left out when it can't be
            // made.
            frame.layers.push_back(
                page->place("FERRY TOWN").value_or(page->notice("", "")).layer());
            if (const auto box = picture_box(data_, data_.pictures().species_pic(1), FRAME_STYLE)) {
                frame.layers.push_back(box->layer(data_.creatures().palette(1)));
            }
            add(frame);
        }
        if (const auto page = Gen2DiplomaPage::from_data(data_, FRAME_STYLE)) {
            pictures_.push_back(page->certificate("ANNA"));
            pictures_.push_back(page->time_played(12, 5));
            pictures_.push_back(party_photo(data_,
                                            {.dex_number = 1,
                                             .level = 12,
                                             .max_hp = 30,
                                             .nickname = "FIRST",
                                             .picture = data_.pictures().species_pic(1),
                                             .colors = data_.creatures().palette(1)},
                                            FRAME_STYLE, "Printer Error 2"));
        }
        if (const auto page = Gen2GiftPage::from_data(data_)) {
            pictures_.push_back(page->prompt());
        }
    }

    void letters() {
        const auto page = Gen2MailPage::from_data(data_);
        // Goes through items 1 to 189 and draws those that have a paper. The page is tested in the
        // loop's condition, so without it no letter is drawn.
        for (int item = 1; page && item < 190; ++item) {
            const int paper = page->paper_of(item);
            // Paper 0 is the answer for items that are no mail, yet item 158 is drawn with it.
            // Without the exception that letter would be missing from the sheet.
            if (item != 158 && paper == 0) {
                continue;
            }
            // The fourth value follows the paper, 1 for paper 0 and 4 for paper 3, so letters on
            // different papers also differ in it.
            const Gen2SaveMail letter = Gen2SaveMail::compose(Gen2Text::encode("THE BOAT IS LATE"),
                                                              "ANNA", 1, 1 + paper, item);
            add(page->draw(&letter), data_.palettes().mail_palette(paper));
        }
    }

    void index() {
        const auto page = Gen2IndexPage::from_data(data_, FRAME_STYLE);
        if (!page) {
            return;
        }
        // Three kinds of row, each twice: both marks (1 and 4), only the first mark (2 and 5) and
        // none (3 and 6). The listing is built on these rows, and the results further down reuse
        // the first four.
        const std::vector<IndexRow> rows = {{1, true, true}, {2, true}, {3},
                                            {4, true, true}, {5, true}, {6}};
        Gen2IndexPage::Listing listing{.rows = rows,
                                       .portrait = {1},
                                       .cursor = 0,
                                       .seen = 104,
                                       .caught = 7,
                                       .position = 125,
                                       .end = 251};
        add(page->listing(listing));
        // The same listing again, now numbered and without a portrait. The first picture has to be
        // taken before these changes.
        listing.numbered = true;
        listing.portrait = {};
        add(page->listing(listing));
        add(page->results({{rows.begin(), rows.begin() + 4}, {4}, 3, 4, "FIRE"}));
        add(page->entry({{1, true, 0}}));
        // The second entry differs from the first in more than its number: its flag is off, and it
        // sets the later fields that the first leaves at their defaults.
        add(page->entry({{2, false, 0}, -1, true, 1}));
        const std::string modes[] = {"NEW #DEX MODE", "OLD #DEX MODE", "A to Z MODE"};
        add(page->options(modes, 1, "Changing modes.\nPlease wait."));
        add(page->search({{"FIRE"}, 0, "", 2}));
        const int forms[] = {1, 5, 2, 26, 7, 9, 11, 3, 4, 6, 8};
        add(page->letters(forms, 8, "LETTERS"));
        pictures_.push_back(page->printing("CHECKING LINK...."));
    }

    void link() {
        const auto page = Gen2LinkPage::from_data(data_, FRAME_STYLE);
        if (!page) {
            return;
        }
        Gen2LinkPage::Trade trade{.player = {"ANNA", {"FIRST", "SECOND"}},
                                  .partner = {"BO", {"THIRD"}}};
        trade.index = 1;
        trade.partner_choice = 0;
        // Two moments of one trade: first with choices made, then with the question on top.
        // confirm and message are set only in between, so the first picture keeps their defaults.
        add(page->trade(trade));
        trade.confirm = 0;
        trade.message = {"Trade FIRST", "for THIRD?"};
        add(page->trade(trade));
        add(page->please_wait());
        // Between them the two sides show four states of a ball: whole and fainted for one, with a
        // status and empty for the other.
        add(page->versus({"ANNA", {Gen2LinkPage::BALL, Gen2LinkPage::BALL_FAINTED}},
                         {"BO", {Gen2LinkPage::BALL_STATUSED, Gen2LinkPage::BALL_EMPTY}}));
        // Only the first of the records gets a name, so the page also shows how it draws those
        // left as they were made.
        LinkRecord record;
        record.wins = 12;
        record.records[0].name = "BO";
        add(page->record(record, "ANNA"));
    }

    void naming() {
        if (const auto page = Gen2NamingPage::from_data(data_)) {
            // Three letters are typed of the seven allowed, which shows filled and open places at
            // once. All four rows of keys repeat the same nine letters.
            const Bytes entry = Gen2Text::encode("ANN");
            const Bytes keys = Gen2Text::encode("ABCDEFGHI");
            add(page->draw({.entry = entry,
                            .max_length = 7,
                            .keys = {keys, keys, keys, keys},
                            .prompt = "YOUR NAME?"}));
        }
    }

    const GameData& data_;
    std::vector<Picture> pictures_;
};

Record services(const Call& call) {
    // Here the output comes first and the edition second, the reverse of play, which takes the
    // game first.
    const std::string_view edition = call.arguments[1];
    const auto known = {RomRegistry::BELVAN, RomRegistry::CORRITH, RomRegistry::QUENLOE};
    // Checked before anything is opened, so an unknown edition ends in a refusal and not in an
    // attempt to open it.
    if (std::ranges::find(known, edition) == known.end()) {
        return Result::refusal("It draws those of belvan, corrith and quenloe.").to_record();
    }
    Games games(call);
    // Has to stay alive until the album is done, since the album only refers to it.
    const auto data = games.library.open_cache(imported_cartridge(edition));
    Album album(*data);
    album.collect();
    // The album gives out a const reference, so this is a copy; the pages from screen_pages can
    // then be moved in behind it without changing the album.
    std::vector<Picture> pictures = album.pictures();
    std::ranges::move(screen_pages(*data), std::back_inserter(pictures));
    return write_picture(sheet_of(pictures, COLUMNS), call.arguments[0], 1);
}

const Registered SERVICES{
    {"services",
     "OUT.png EDITION",
     "Draws shops, packs, mail, link and index, as in belvan, corrith or quenloe.",
     {},
     services}};

} // namespace

} // namespace tavrel::workbench
