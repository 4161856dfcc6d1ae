/*
 * Holds the assembler's vocabulary in three constant tables and looks names up in them. The tables
 * lean on each other by name: a plain word lists commands, a command lists operand kinds, and a
 * kind gives the size and form in which a value is written. Nothing here checks these links, so a
 * new row must use names that stand in the next table. The lookups search from the top and hand
 * out pointers into the tables, which last as long as the program, so nobody has to free or copy
 * them.
 */
#include "cartridge_kit/script/command_table.h"

#include <algorithm>
#include <iterator>

namespace tavrel {

namespace {

// Stands in the column of an edition that lacks the command. Zero could not serve for this, as it
// is the number of scall. find_command() passes over such a row, so -1 does not reach
// write_command(), which would write it as a byte.
constexpr int NONE = -1;
// Names the last member of a row; rows without it keep the default false. A row that ends but
// takes no operands, such as endall, must still give an empty operand string, because members are
// filled by position. The assembler reads the flag to decide whether a script needs a closing end:
// on a command that goes on, it would let the script run into the bytes behind it.
constexpr bool ENDS = true;

// Written down on its own, not taken from the program's decoder: otherwise a wrong number would
// stand on both sides and nobody would notice.
// clang-format off
constexpr KitCommand COMMANDS[] = {
    {0, 0, "scall", "script"},                    {1, 1, "farscall", "far_script"},
    {2, 2, "memcall", "word"},                    {3, 3, "sjump", "script", ENDS},
    {4, 4, "farsjump", "far_script", ENDS},       {5, 5, "memjump", "word", ENDS},
    {6, 6, "ifequal", "byte script"},             {7, 7, "ifnotequal", "byte script"},
    {8, 8, "iffalse", "script"},                  {9, 9, "iftrue", "script"},
    {10, 10, "ifgreater", "byte script"},         {11, 11, "ifless", "byte script"},
    {12, 12, "jumpstd", "std", ENDS},             {13, 13, "callstd", "std"},
    {14, 14, "callasm", "far_data"},              {15, 15, "special", "special"},
    {16, 16, "memcallasm", "word"},               {17, 17, "checkmapscene", "map"},
    {18, 18, "setmapscene", "map byte"},          {19, 19, "checkscene"},
    {20, 20, "setscene", "byte"},                 {21, 21, "setval", "byte"},
    {22, 22, "addval", "byte"},                   {23, 23, "random", "byte"},
    {24, 24, "checkver"},                         {25, 25, "readmem", "word"},
    {26, 26, "writemem", "word"},                 {27, 27, "loadmem", "word byte"},
    {28, 28, "readvar", "variable"},              {29, 29, "writevar", "variable"},
    {30, 30, "loadvar", "variable byte"},         {31, 31, "giveitem", "item byte"},
    {32, 32, "takeitem", "item byte"},            {33, 33, "checkitem", "item"},
    {34, 34, "givemoney", "byte money"},          {35, 35, "takemoney", "byte money"},
    {36, 36, "checkmoney", "byte money"},         {37, 37, "givecoins", "word"},
    {38, 38, "takecoins", "word"},                {39, 39, "checkcoins", "word"},
    {40, 40, "addcellnum", "contact"},            {41, 41, "delcellnum", "contact"},
    {42, 42, "checkcellnum", "contact"},          {43, 43, "checktime", "byte"},
    {43, 43, "morning", "=1"},                    {43, 43, "night", "=4"},
    {44, 44, "checkvell", "species"},
    {45, 45, "givevell", "species byte item =0"},
    {45, 45, "givevell_named", "species byte item =1 string string"},
    {46, 46, "giveegg", "species byte"},          {47, 47, "givevellmail", "data"},
    {48, 48, "checkvellmail", "data"},            {49, 49, "checkevent", "event"},
    {50, 50, "clearevent", "event"},              {51, 51, "setevent", "event"},
    {52, 52, "checkflag", "flag"},                {53, 53, "clearflag", "flag"},
    {54, 54, "setflag", "flag"},                  {55, 55, "wildon"},
    {56, 56, "wildoff"},                          {57, 57, "xycompare", "data"},
    {58, 58, "warpmod", "byte map"},              {59, 59, "blackoutmod", "map"},
    {60, 60, "warp", "map byte byte"},            {61, 61, "getmoney", "byte byte"},
    {62, 62, "getcoins", "byte"},                 {63, 63, "getnum", "byte"},
    {64, 64, "getmonname", "species byte"},       {65, 65, "getitemname", "item byte"},
    {66, 66, "getcurlandmarkname", "byte"},       {67, 67, "gettrainername", "class byte byte"},
    {68, 68, "getstring", "string byte"},         {69, 69, "itemnotify"},
    {70, 70, "pocketisfull"},                     {71, 71, "opentext"},
    {72, 72, "reanchormap", "byte"},              {73, 73, "closetext"},
    {74, 74, "writeunusedbyte", "byte"},          {75, 75, "farwritetext", "far_text"},
    {76, 76, "writetext", "text"},                {77, 77, "repeattext", "byte byte"},
    {78, 78, "yesorno"},                          {79, 79, "loadmenu", "menu"},
    {80, 80, "closewindow"},                      {81, 81, "jumptextfaceplayer", "text", ENDS},
    {NONE, 82, "farjumptext", "far_text", ENDS},  {82, 83, "jumptext", "text", ENDS},
    {83, 84, "waitbutton"},                       {84, 85, "promptbutton"},
    {85, 86, "vellpic", "species"},               {86, 87, "closevellpic"},
    {87, 88, "2dmenu"},                           {88, 89, "verticalmenu"},
    {89, 90, "loadzumbreldata"},                  {90, 91, "randomwildmon"},
    {91, 92, "loadtemptrainer"},                  {92, 93, "loadwildmon", "species byte"},
    {93, 94, "loadtrainer", "class byte"},        {94, 95, "startbattle"},
    {95, 96, "reloadmapafterbattle"},             {96, 97, "catchtutorial", "byte"},
    {97, 98, "trainertext", "byte"},              {98, 99, "trainerflagaction", "byte"},
    {99, 100, "winlosstext", "text text"},        {100, 101, "scripttalkafter", "", ENDS},
    {101, 102, "endifjustbattled"},               {102, 103, "checkjustbattled"},
    {103, 104, "setlasttalked", "person"},        {104, 105, "applymovement", "person movement"},
    {105, 106, "applymovementlasttalked", "movement"},
    {106, 107, "faceplayer"},                     {107, 108, "faceobject", "person person"},
    {108, 109, "variablesprite", "byte sprite"},  {109, 110, "disappear", "person"},
    {110, 111, "appear", "person"},               {111, 112, "follow", "person person"},
    {112, 113, "stopfollow"},                     {113, 114, "moveobject", "person byte byte"},
    {114, 115, "writeobjectxy", "person"},        {115, 116, "loademote", "emote"},
    {116, 117, "showemote", "emote person byte"}, {117, 118, "turnobject", "person direction"},
    {118, 119, "follownotexact", "person person"},{119, 120, "earthquake", "byte"},
    {120, 121, "changemapblocks", "far_data"},    {121, 122, "changeblock", "byte byte byte"},
    {122, 123, "reloadmap"},                      {123, 124, "refreshmap"},
    {124, 125, "writecmdqueue", "data"},          {125, 126, "delcmdqueue", "byte"},
    {126, 127, "playmusic", "music"},             {127, 128, "encountermusic"},
    {128, 129, "musicfadeout", "music byte"},     {129, 130, "playmapmusic"},
    {130, 131, "dontrestartmapmusic"},            {131, 132, "cry", "species =0"},
    {132, 133, "playsound", "sound"},             {133, 134, "waitsfx"},
    {134, 135, "warpsound"},                      {135, 136, "specialsound"},
    {136, 137, "autoinput", "far_data"},          {137, 138, "newloadmap", "byte"},
    {138, 139, "pause", "byte"},                  {139, 140, "deactivatefacing", "byte"},
    {140, 141, "sdefer", "script"},               {141, 142, "warpcheck"},
    {142, 143, "stopandsjump", "script", ENDS},   {143, 144, "endcallback", "", ENDS},
    {144, 145, "end", "", ENDS},                  {145, 146, "reloadend", "byte", ENDS},
    {146, 147, "endall", "", ENDS},               {147, 148, "vellmart", "byte mart"},
    {148, 149, "elevator", "data"},               {149, 150, "trade", "byte"},
    {150, 151, "askforphonenumber", "contact"},   {151, 152, "phonecall", "string"},
    {152, 153, "hangup"},                         {153, 154, "describedecoration", "byte", ENDS},
    {154, 155, "fruittree", "byte", ENDS},        {155, 156, "specialphonecall", "word"},
    {156, 157, "checkphonecall"},                 {157, 158, "verbosegiveitem", "item byte"},
    {NONE, 159, "verbosegiveitemvar", "item variable"},
    {158, NONE, "swarm", "map"},                  {NONE, 160, "swarm", "byte map"},
    {159, 161, "halloffame", "", ENDS},           {160, 162, "credits", "", ENDS},
    {161, 163, "warpfacing", "direction map byte byte"},
    {NONE, 164, "battletowertext", "byte"},       {NONE, 165, "getlandmarkname", "landmark byte"},
    {NONE, 166, "gettrainerclassname", "class byte"},
    {NONE, 167, "getname", "byte byte byte"},     {NONE, 168, "wait", "byte"},
    {NONE, 169, "checksave"},
};

// For plain numbers the size sets the limit: one byte takes up to 255, two bytes up to 65535. Each
// operand name in COMMANDS needs a row here, since write_operand() uses the row without asking
// whether there is one. A FAR kind must begin with the four characters "far_", which the assembler
// cuts off to learn what kind of label is meant: "far_text" needs a "text".
constexpr OperandKind OPERAND_KINDS[] = {
    {"byte", 1},        {"word", 2},        {"money", 3, OperandKind::MONEY},
    {"script", 2, OperandKind::ADDRESS},    {"far_script", 3, OperandKind::FAR},
    {"text", 2, OperandKind::ADDRESS},      {"far_text", 3, OperandKind::FAR},
    {"data", 2, OperandKind::ADDRESS},      {"far_data", 3, OperandKind::FAR},
    {"string", 2, OperandKind::ADDRESS},    {"movement", 2, OperandKind::ADDRESS},
    {"menu", 2, OperandKind::ADDRESS},      {"map", 2, OperandKind::MAP},
    {"event", 2},       {"flag", 2},        {"special", 2},     {"std", 2},
    {"music", 2},       {"sound", 2},        {"mart", 2},
    {"item", 1},        {"species", 1},     {"person", 1},      {"sprite", 1},
    {"direction", 1},   {"emote", 1},       {"class", 1},       {"contact", 1},
    {"landmark", 1},    {"variable", 1},
};

// The assembler looks here before it looks among the commands, so a word that is also a command's
// name would hide that command. The commands are written in the order given and draw on the same
// operands: in "choose", loadmenu takes the menu and the other two take nothing. They must be real
// commands, because they are not looked up here a second time.
constexpr PlainWord PLAIN_WORDS[] = {
    {"greet", "faceplayer opentext"},       {"bye", "waitbutton closetext end"},
    {"say", "writetext"},                   {"more", "promptbutton"},
    {"talk", "jumptextfaceplayer"},         {"read", "jumptext"},
    {"yes", "yesorno"},                     {"choose", "loadmenu verticalmenu closewindow"},
    {"happened", "checkevent"},             {"remember", "setevent"},
    {"forget", "clearevent"},               {"has", "checkitem"},
    {"give", "verbosegiveitem"},            {"take", "takeitem"},
    {"move", "applymovement"},
};
// clang-format on

template <typename Row, std::size_t N>
const Row* find(const Row (&rows)[N], std::string_view Row::*column, std::string_view name) {
    // The member pointer tells which column to compare, so one function serves tables with
    // different row types. The search stops at the first match.
    const auto found = std::ranges::find(rows, name, column);
    // The end of an array is a pointer just past its last row and must not be read, so it becomes
    // null.
    return found == std::end(rows) ? nullptr : found;
}

} // namespace

// A name can stand in two rows when its operands differ between editions: swarm is 158 with a map
// in the first two, and 160 with a byte and a map in the third. The numbering therefore takes part
// in the search itself.
const KitCommand* find_command(std::string_view name, ScriptNumbering numbering) {
    const auto column =
        numbering == ScriptNumbering::QUENLOE ? &KitCommand::quenloe : &KitCommand::first_two;
    const auto found = std::ranges::find_if(COMMANDS, [&](const KitCommand& command) {
        // Both must hold in the same row. For swarm in the third edition, the first row of that
        // name has NONE in this column and the next one is found. farjumptext has no second row,
        // so the first two get null.
        return command.name == name && command.*column != NONE;
    });
    return found == std::end(COMMANDS) ? nullptr : found;
}

// write_data() relies on the null to refuse a line that begins with an unknown kind.
const OperandKind* find_operand_kind(std::string_view name) {
    return find(OPERAND_KINDS, &OperandKind::name, name);
}

// Null is no error here: write_statement() then takes the word for a command's own name.
const PlainWord* find_plain_word(std::string_view word) {
    return find(PLAIN_WORDS, &PlainWord::word, word);
}

} // namespace tavrel
