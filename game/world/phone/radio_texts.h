/*
 * Holds the spoken lines of the radio shows as constant tables. Some lists are read in order, one
 * line a step, and others are pools from which one line is rolled. The shows take their step
 * numbers and dice from the sizes of these lists, so adding a line shifts the script along with
 * it, but a few entries are picked by a fixed index and must keep their place.
 */
#pragma once

#include <string_view>

/// What is said on the radio. What stands in angle brackets is filled in, with CartridgeWords among
/// it; "|" lets half a second pass. A line has room for eighteen characters.
namespace tavrel::radio_texts {

using Text = std::string_view;

inline constexpr Text TALK_INTRO[] = {"Good day! Time for", "<PROFESSOR>'s MON Talk",
                                      "with me, <TALK_HOST>!"};
// The creature and place are picked just before the first of these lines, as the later ones name
// them.
inline constexpr Text TALK[] = {"<PROFESSOR>: I often", "meet <MON> at", "<LANDMARK>.",
                                "<TALK_HOST>: <MON>"};
// Completes the last line of TALK, and an adjective follows, so each entry has to fit between a
// name and any adjective.
inline constexpr Text TALK_ADVERBS[] = {
    "is quite simply",  "looks wonderfully", "can be charmingly", "is more than ever",
    "seems ever so",    "is frightfully",    "moves amazingly",   "sleeps adorably",
    "is, I say, truly", "acts mysteriously", "is uncommonly",     "feels delightfully",
    "eats remarkably",  "is every bit as",   "sounds touchingly", "smells faintly",
};
// "groovy!" must stay at index 8, where the talk looks for it to put TALK_GROOVY_OF_BELVAN in its
// place.
inline constexpr Text TALK_ADJECTIVES[] = {
    "sweet!",  "clever, too!", "brave.",  "at home there.",  "quick!",   "shy, isn't it?",
    "loud...", "sleepy.",      "groovy!", "strong!",         "curious.", "gentle.",
    "hungry!", "proud.",       "funny!",  "like my sister!",
};
inline constexpr Text TALK_GROOVY_OF_BELVAN = "lovely!";
inline constexpr Text TALK_SHORT_NAME = "MON Talk";
inline constexpr Text TALK_FULL_NAME = "with Prof. <PROFESSOR>";

inline constexpr Text DOVIK_INTRO[] = {"<MUSIC_HOST>: Hello out", "there! This is the",
                                       "MON Music channel!"};
inline constexpr Text QUELLA_INTRO[] = {"<SONG_HOST>: Let's all", "sing along!"};
inline constexpr Text MUSIC_DAY = "On a <TODAY>,";
// Has to be as long as LULLABY, since one length serves for both.
inline constexpr Text MARCH[] = {"let's swing along", "to the MON March!"};
inline constexpr Text LULLABY[] = {"let's calm down to", "the MON Lullaby."};

// The last line is said a second time when the number is repeated, so it must remain the one that
// leads up to the number.
inline constexpr Text LUCKY[] = {
    "<NUMBER_HOST>: Yeehaw! How", "are you all doing?", "Here comes the",     "Lucky Number Show!",
    "One number a week,",         "one great prize!",   "This week's number",
};
// Shows "is..." first and, after the pause, for instance "is...00042!" in the same row.
inline constexpr Text LUCKY_NUMBER = "is...|<NUMBER>!";
inline constexpr Text LUCKY_AGAIN = "I'll say it again:";
// Both lines are taken by index, so a third would not be said without a change to the show.
inline constexpr Text LUCKY_END[] = {"Match it and visit", "our radio studio!"};
inline constexpr Text LUCKY_TIRED[] = {"...Saying this all", "day is tiring..."};

inline constexpr Text PASSWORD_STATION = "<PASSWORD_HOST>'S PASSWORD";
// The word itself follows the last line, and PASSWORD_END comes after it.
inline constexpr Text PASSWORD_SHOW[] = {"<PASSWORD_HOST>: This is", "my PASSWORD show!",
                                         "Tonight's word is"};
inline constexpr Text PASSWORD_END[] = {"Don't forget it!", "Come to my studio", "and tell me!"};
inline constexpr Text SIGN_OFF_LAST = "Good night!";
inline constexpr Text SIGN_OFF[] = {
    "Oh! Is it that",    "late already?",      "My show is over",    "for today.",
    "Thank you all for", "listening to me.",   "Sleep tight, dream", "of creatures, and",
    "tune in tomorrow",  "evening, will you?",
};

inline constexpr Text PEOPLE_INTRO[] = {"Places and People!", "Brought to you by",
                                        "me, DJ <PEOPLE_HOST>!"};
// Both blanks are filled from the trainer picked right before; the remark that follows has to suit
// a person as well as a place.
inline constexpr Text PERSON = "<CLASS> <TRAINER>";
inline constexpr Text PLACE = "<LANDMARK>";
inline constexpr Text PEOPLE_REMARKS[] = {
    "is just great!",     "is ever cheerful.",  "is rather odd.",     "makes one smile.",
    "is a bit noisy.",    "should be seen!",    "is full of energy.", "is more fun by day",
    "never gets boring.", "is known all over.", "is worth a letter.", "is quite precious.",
    "could be cuter.",    "is in a good mood.", "was on TV once.",    "is simply great!",
};

// The line at index 8 gives way to SKARROW_OF_BELVAN when quenloe is false, so it has to stay
// there. After the last line the list starts over.
inline constexpr Text SKARROW[] = {
    "...Ahem, we are",     "TEAM <VILLAINS>!",    "For three years we", "prepared for this.",
    "Now we are back to",  "rule the airwaves!",  "Boss!| Hear us?",    "We did it!| We did!",
    "Where are you?| Eh?", "Come home!| Please!",
};
inline constexpr Text SKARROW_OF_BELVAN = "Is he| listening?";

} // namespace tavrel::radio_texts
