#include "game/world/menus/pc/players_room.h"

#include "game/data/records/gen2_save_mail.h"
#include "game/world/menus/talks/script_talk.h"
#include "tests/world/menus/played_menu.h"

namespace tavrel {
namespace {

using enum Button;

TEST_F(PlayedMenu, LettersLeaveTheMailboxOneWayOrAnother) {
    constexpr int PAPER = 158;
    Gen2SaveMail letter;
    letter.author = "KIT";
    letter.item = PAPER;
    save.mailbox = {letter, letter};
    open(open_talk(world()));
    open_mailbox(*screen);
    press({A, A, B}); // read
    EXPECT_EQ(save.mailbox.size(), 2u);

    press({A, DOWN, DOWN, A, A, A}); // to the first member, and on
    EXPECT_EQ(save.party[0].item, PAPER);
    ASSERT_TRUE(save.party[0].mail);
    EXPECT_EQ(std::string(save.party[0].mail->author), "KIT");
    EXPECT_EQ(save.mailbox.size(), 1u);
}

} // namespace
} // namespace tavrel
