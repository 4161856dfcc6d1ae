/*
 * Holds the table of map script commands and looks up a row by opcode. Each row joins an operand
 * list to two opcode numbers, one for the third edition and one for the first two; at compile time
 * the rows are indexed once for either numbering, so a lookup is a plain array access. The operand
 * constants tie a name and a byte count to a field of ScriptCommand, and several share a field at
 * different widths, such as VALUE and WORD. Readers walk a row's operands in order, so that order
 * and the byte counts define how a command is laid out.
 */
#include "game/gen2/script/script_commands.h"

#include <array>

namespace tavrel {

namespace {

using Refers = ScriptOperand::Refers;
using Command = ScriptCommand;

// clang-format off
// What commands carry, in the order of their bytes.
constexpr ScriptOperand
    ACCOUNT{"account", &Command::account, 1},
    ADDRESS{"address", &Command::address, 2},
    AMOUNT{"amount_bytes", nullptr, 3},
    BANK{"bank", &Command::bank, 1},
    BLOCK{"block", &Command::block, 1},
    BUFFER{"string_buffer", &Command::string_buffer, 1},
    FACING{"facing", &Command::facing, 1},
    FLAG{"flag", &Command::flag, 2},
    GROUP{"map_group", &Command::map_group, 1},
    ITEM{"item", &Command::item, 1},
    KIND_FLAG{"flag", &Command::flag, 1},
    LANDMARK{"landmark", &Command::landmark, 1},
    LEVEL{"level", &Command::level, 1},
    MAP{"map_number", &Command::map_number, 1},
    NAME_TYPE{"name_type", &Command::name_type, 1},
    NICKNAME{"nickname_address", &Command::nickname_address, 2},
    OBJECT{"object_id", &Command::object_id, 1},
    OBJECT_2{"object_id_2", &Command::object_id_2, 1},
    OT_NAME{"ot_name_address", &Command::ot_name_address, 2},
    QUANTITY{"quantity", &Command::quantity, 1},
    SCENE{"scene", &Command::scene, 1},
    SPECIES{"mirelk", &Command::mirelk, 1},
    TRAINER{"trainer", &Command::trainer, 1},
    TRAINER_GROUP{"trainer_group", &Command::trainer_group, 1},
    TRAINER_ID{"trainer_id", &Command::trainer_id, 1},
    VALUE{"value", &Command::value, 1},
    VALUE_2{"value_2", &Command::value_2, 1},
    VARIABLE{"variable", &Command::variable, 1},
    WARP{"warp_id", &Command::warp_id, 1},
    WORD{"value", &Command::value, 2},
    X{"x", &Command::x, 1},
    Y{"y", &Command::y, 1};

// Addresses that lead to something else that a cartridge stores.
constexpr ScriptOperand
    SCRIPT{"address", &Command::address, 2, Refers::SCRIPT},
    TEXT{"address", &Command::address, 2, Refers::TEXT},
    WIN_TEXT{"win_address", &Command::win_address, 2, Refers::TEXT},
    LOSS_TEXT{"loss_address", &Command::loss_address, 2, Refers::TEXT},
    MOVEMENT{"address", &Command::address, 2, Refers::MOVEMENT},
    QUEUE{"address", &Command::address, 2, Refers::COMMAND_QUEUE},
    FLOORS{"address", &Command::address, 2, Refers::ELEVATOR},
    DATA{"address", &Command::address, 2, Refers::DATA};

// Stands in a number column when that numbering lacks the command. From farjumptext on, the two
// columns drift apart: it exists only as 82 in the third edition, so jumptext is 83 there and 82
// in the others. After verbosegiveitemvar the gap grows to two, as with halloffame at 161 and 159.
// swarm needs two rows because the third edition's form has a flag byte before the map, four bytes
// in all against three.
constexpr int NONE = -1;
// Ends a row after which the next bytes need not be a command, as with jumps and the various ends.
// Calls and conditional jumps leave it out, because the script can come back to, or fall through
// to, what follows them. The mark decides how far a scan of a script reaches: a missing one makes
// it read on into whatever bytes lie behind, a needless one hides the rest of the script and what
// it refers to.
constexpr bool STOPS = true;

// The number in the third edition, that in the first two, the name, the operands, and whether the
// straight run of commands ends here.
constexpr ScriptForm FORMS[] = {
    {   0,    0, "scall",                   {SCRIPT}},
    {   1,    1, "farscall",                {BANK, SCRIPT}},
    {   2,    2, "memcall",                 {ADDRESS}},
    {   3,    3, "sjump",                   {SCRIPT}, STOPS},
    {   4,    4, "farsjump",                {BANK, SCRIPT}, STOPS},
    {   5,    5, "memjump",                 {ADDRESS}, STOPS},
    {   6,    6, "ifequal",                 {VALUE, SCRIPT}},
    {   7,    7, "ifnotequal",              {VALUE, SCRIPT}},
    {   8,    8, "iffalse",                 {SCRIPT}},
    {   9,    9, "iftrue",                  {SCRIPT}},
    {  10,   10, "ifgreater",               {VALUE, SCRIPT}},
    {  11,   11, "ifless",                  {VALUE, SCRIPT}},
    {  12,   12, "jumpstd",                 {ADDRESS}, STOPS},
    {  13,   13, "callstd",                 {ADDRESS}},
    {  14,   14, "callasm",                 {BANK, ADDRESS}},
    {  15,   15, "special",                 {WORD}},
    {  16,   16, "memcallasm",              {ADDRESS}},
    {  17,   17, "checkmapscene",           {GROUP, MAP}},
    {  18,   18, "setmapscene",             {GROUP, MAP, SCENE}},
    {  19,   19, "checkscene",              {}},
    {  20,   20, "setscene",                {SCENE}},
    {  21,   21, "setval",                  {VALUE}},
    {  22,   22, "addval",                  {VALUE}},
    {  23,   23, "random",                  {VALUE}},
    {  24,   24, "checkver",                {}},
    {  25,   25, "readmem",                 {ADDRESS}},
    {  26,   26, "writemem",                {ADDRESS}},
    {  27,   27, "loadmem",                 {ADDRESS, VALUE}},
    {  28,   28, "readvar",                 {VALUE}},
    {  29,   29, "writevar",                {VALUE}},
    {  30,   30, "loadvar",                 {VALUE, VALUE_2}},
    {  31,   31, "giveitem",                {VALUE, VALUE_2}},
    {  32,   32, "takeitem",                {VALUE, VALUE_2}},
    {  33,   33, "checkitem",               {VALUE}},
    {  34,   34, "givemoney",               {ACCOUNT, AMOUNT}},
    {  35,   35, "takemoney",               {ACCOUNT, AMOUNT}},
    {  36,   36, "checkmoney",              {ACCOUNT, AMOUNT}},
    {  37,   37, "givecoins",               {WORD}},
    {  38,   38, "takecoins",               {WORD}},
    {  39,   39, "checkcoins",              {WORD}},
    {  40,   40, "addcellnum",              {VALUE}},
    {  41,   41, "delcellnum",              {VALUE}},
    {  42,   42, "checkcellnum",            {VALUE}},
    {  43,   43, "checktime",               {VALUE}},
    {  44,   44, "checkvell",               {VALUE}},
    {  45,   45, "givevell",                {SPECIES, LEVEL, ITEM, TRAINER, NICKNAME, OT_NAME}},
    {  46,   46, "giveegg",                 {VALUE, VALUE_2}},
    {  47,   47, "givevellmail",            {DATA}},
    {  48,   48, "checkvellmail",           {DATA}},
    {  49,   49, "checkevent",              {FLAG}},
    {  50,   50, "clearevent",              {FLAG}},
    {  51,   51, "setevent",                {FLAG}},
    {  52,   52, "checkflag",               {FLAG}},
    {  53,   53, "clearflag",               {FLAG}},
    {  54,   54, "setflag",                 {FLAG}},
    {  55,   55, "wildon",                  {}},
    {  56,   56, "wildoff",                 {}},
    {  57,   57, "xycompare",               {ADDRESS}},
    {  58,   58, "warpmod",                 {WARP, GROUP, MAP}},
    {  59,   59, "blackoutmod",             {GROUP, MAP}},
    {  60,   60, "warp",                    {GROUP, MAP, X, Y}},
    {  61,   61, "getmoney",                {ACCOUNT, BUFFER}},
    {  62,   62, "getcoins",                {BUFFER}},
    {  63,   63, "getnum",                  {BUFFER}},
    {  64,   64, "getmonname",              {SPECIES, BUFFER}},
    {  65,   65, "getitemname",             {ITEM, BUFFER}},
    {  66,   66, "getcurlandmarkname",      {BUFFER}},
    {  67,   67, "gettrainername",          {TRAINER_GROUP, TRAINER_ID, BUFFER}},
    {  68,   68, "getstring",               {TEXT, BUFFER}},
    {  69,   69, "itemnotify",              {}},
    {  70,   70, "pocketisfull",            {}},
    {  71,   71, "opentext",                {}},
    {  72,   72, "reanchormap",             {VALUE}},
    {  73,   73, "closetext",               {}},
    {  74,   74, "writeunusedbyte",         {VALUE}},
    {  75,   75, "farwritetext",            {BANK, TEXT}},
    {  76,   76, "writetext",               {TEXT}},
    {  77,   77, "repeattext",              {VALUE, VALUE_2}},
    {  78,   78, "yesorno",                 {}},
    {  79,   79, "loadmenu",                {ADDRESS}},
    {  80,   80, "closewindow",             {}},
    {  81,   81, "jumptextfaceplayer",      {TEXT}, STOPS},
    {  82, NONE, "farjumptext",             {BANK, TEXT}, STOPS},
    {  83,   82, "jumptext",                {TEXT}, STOPS},
    {  84,   83, "waitbutton",              {}},
    {  85,   84, "promptbutton",            {}},
    {  86,   85, "vellpic",                 {SPECIES}},
    {  87,   86, "closevellpic",            {}},
    {  88,   87, "2dmenu",                  {}},
    {  89,   88, "verticalmenu",            {}},
    {  90,   89, "loadzumbreldata",         {}},
    {  91,   90, "randomwildmon",           {}},
    {  92,   91, "loadtemptrainer",         {}},
    {  93,   92, "loadwildmon",             {SPECIES, LEVEL}},
    {  94,   93, "loadtrainer",             {TRAINER_GROUP, TRAINER_ID}},
    {  95,   94, "startbattle",             {}},
    {  96,   95, "reloadmapafterbattle",    {}},
    {  97,   96, "catchtutorial",           {VALUE}},
    {  98,   97, "trainertext",             {VALUE}},
    {  99,   98, "trainerflagaction",       {VALUE}},
    { 100,   99, "winlosstext",             {WIN_TEXT, LOSS_TEXT}},
    { 101,  100, "scripttalkafter",         {}, STOPS},
    { 102,  101, "endifjustbattled",        {}},
    { 103,  102, "checkjustbattled",        {}},
    { 104,  103, "setlasttalked",           {OBJECT}},
    { 105,  104, "applymovement",           {OBJECT, MOVEMENT}},
    { 106,  105, "applymovementlasttalked", {MOVEMENT}},
    { 107,  106, "faceplayer",              {}},
    { 108,  107, "faceobject",              {OBJECT, OBJECT_2}},
    { 109,  108, "variablesprite",          {VALUE, VALUE_2}},
    { 110,  109, "disappear",               {OBJECT}},
    { 111,  110, "appear",                  {OBJECT}},
    { 112,  111, "follow",                  {OBJECT, OBJECT_2}},
    { 113,  112, "stopfollow",              {}},
    { 114,  113, "moveobject",              {OBJECT, X, Y}},
    { 115,  114, "writeobjectxy",           {OBJECT}},
    { 116,  115, "loademote",               {VALUE}},
    { 117,  116, "showemote",               {VALUE, OBJECT, VALUE_2}},
    { 118,  117, "turnobject",              {OBJECT, FACING}},
    { 119,  118, "follownotexact",          {OBJECT, OBJECT_2}},
    { 120,  119, "earthquake",              {VALUE}},
    { 121,  120, "changemapblocks",         {BANK, DATA}},
    { 122,  121, "changeblock",             {X, Y, BLOCK}},
    { 123,  122, "reloadmap",               {}},
    { 124,  123, "refreshmap",              {}},
    { 125,  124, "writecmdqueue",           {QUEUE}},
    { 126,  125, "delcmdqueue",             {VALUE}},
    { 127,  126, "playmusic",               {ADDRESS}},
    { 128,  127, "encountermusic",          {}},
    { 129,  128, "musicfadeout",            {WORD, VALUE_2}},
    { 130,  129, "playmapmusic",            {}},
    { 131,  130, "dontrestartmapmusic",     {}},
    { 132,  131, "cry",                     {WORD}},
    { 133,  132, "playsound",               {WORD}},
    { 134,  133, "waitsfx",                 {}},
    { 135,  134, "warpsound",               {}},
    { 136,  135, "specialsound",            {}},
    { 137,  136, "autoinput",               {BANK, DATA}},
    { 138,  137, "newloadmap",              {VALUE}},
    { 139,  138, "pause",                   {VALUE}},
    { 140,  139, "deactivatefacing",        {VALUE}},
    { 141,  140, "sdefer",                  {SCRIPT}},
    { 142,  141, "warpcheck",               {}},
    { 143,  142, "stopandsjump",            {SCRIPT}, STOPS},
    { 144,  143, "endcallback",             {}, STOPS},
    { 145,  144, "end",                     {}, STOPS},
    { 146,  145, "reloadend",               {VALUE}, STOPS},
    { 147,  146, "endall",                  {}, STOPS},
    { 148,  147, "vellmart",                {VALUE, ADDRESS}},
    { 149,  148, "elevator",                {FLOORS}},
    { 150,  149, "trade",                   {VALUE}},
    { 151,  150, "askforphonenumber",       {VALUE}},
    { 152,  151, "phonecall",               {TEXT}},
    { 153,  152, "hangup",                  {}},
    { 154,  153, "describedecoration",      {VALUE}, STOPS},
    { 155,  154, "fruittree",               {VALUE}, STOPS},
    { 156,  155, "specialphonecall",        {ADDRESS}},
    { 157,  156, "checkphonecall",          {}},
    { 158,  157, "verbosegiveitem",         {ITEM, QUANTITY}},
    { 159, NONE, "verbosegiveitemvar",      {ITEM, VARIABLE}},
    { 160, NONE, "swarm",                   {KIND_FLAG, GROUP, MAP}},
    {NONE,  158, "swarm",                   {GROUP, MAP}},
    { 161,  159, "halloffame",              {}, STOPS},
    { 162,  160, "credits",                 {}, STOPS},
    { 163,  161, "warpfacing",              {FACING, GROUP, MAP, X, Y}},
    { 164, NONE, "battletowertext",         {VALUE}},
    { 165, NONE, "getlandmarkname",         {LANDMARK, BUFFER}},
    { 166, NONE, "gettrainerclassname",     {TRAINER_GROUP, BUFFER}},
    { 167, NONE, "getname",                 {NAME_TYPE, VALUE, BUFFER}},
    { 168, NONE, "wait",                    {VALUE}},
    { 169, NONE, "checksave",               {}},
};
// clang-format on

using Numbering = std::array<const ScriptForm*, 256>;

// Builds one table from opcode to row. The column is passed as a pointer to a member, so the same
// code serves both numberings: with quenloe the row of jumptext lands in slot 83, with first in
// slot 82. It runs while compiling, where an index outside the 256 slots is an error and not a
// stray write. Two rows with the same number in one column would go unnoticed, though: the later
// one takes the slot.
constexpr Numbering number(int ScriptForm::*column) {
    // The braces set every slot to null, and slots that no row claims stay so; script_form() hands
    // that null on as its answer for an unknown byte. In the third edition's numbering this holds
    // for 170 and up, in the other for 162 and up.
    Numbering numbering{};
    for (const ScriptForm& form : FORMS) {
        // Converted to an index, -1 would become a huge number. Skipping it also keeps each
        // numbering free of the other's rows: the two rows of swarm each have a number in one
        // column only, so a lookup finds the form with the right operands.
        if (form.*column != NONE) {
            // Stores the address of the row itself, so `form` has to be a reference to the element
            // of FORMS; a pointer to a loop copy would dangle. FORMS lives as long as the program,
            // and so do the operand arrays behind its lists, which is why ScriptCommand can keep
            // such a pointer in its own form field.
            numbering[static_cast<std::size_t>(form.*column)] = &form;
        }
    }
    return numbering;
}

// Both are built from the same rows, so a new command is added once, with its number in each
// column, and needs no entry here. Number 82 shows why a reader must know the edition before it
// looks: it is farjumptext, with bank and address, in one table and jumptext, with an address
// alone, in the other. The wrong choice reads the wrong width and loses its place in all that
// follows.
constexpr Numbering QUENLOE_NUMBERS = number(&ScriptForm::quenloe),
                    FIRST_NUMBERS = number(&ScriptForm::first);

} // namespace

// The row says which operands to read and in what order, but the sum of their bytes isn't always
// the stored width: givevell comes to nine bytes with its opcode, yet its reader stops after five
// if the trainer is 0. The row is shared by all callers, hence constant.
const ScriptForm* script_form(int opcode, bool quenloe_commands) {
    // The parameter is an int, so a caller may pass a number that no byte can hold; it gets null
    // like an unknown command. Without this test a negative number would turn into a huge index.
    if (opcode < 0 || opcode > 0xFF) {
        return nullptr;
    }
    return (quenloe_commands ? QUENLOE_NUMBERS : FIRST_NUMBERS)[static_cast<std::size_t>(opcode)];
}

} // namespace tavrel
