/*
 * Turns questions and menus of a script into steps that wait for an answer. The answer is not
 * known while resolving, so each continuation is resolved beforehand with its own copy of the
 * NodeRun and stored in the Choice or Ask. add_menu writes the row into that copy, and the
 * MENU_ROW, MENU_ITEM and MENU_CANCEL tests read it there. Menus that reopen instead share an
 * AnsweringMenu, which open queues anew after each answer.
 */
#include <algorithm>

#include "game/data/creatures/item_data.h"
#include "game/data/game_data.h"
#include "game/data/reading.h"
#include "game/world/gen1/node_table.h"

namespace tavrel {
namespace {

/// The last text, beside which a menu or a yes and no stands. It comes with that, out of the list,
/// but is printed already where a pause or a sound follows it.
struct Question {
    std::string text;
    bool printed = false;
};

/// Nothing if somebody has to answer something behind the text.
std::optional<Question> take_question(Steps& steps) {
    Question question{.text = {}, .printed = leave_unread(steps)};
    // The search runs from the last step backwards, so the text nearest to the question is found
    // first.
    for (auto step = steps.rbegin(); step != steps.rend(); ++step) {
        if (const auto* text = step->as<step::Text>()) {
            question.text = text->text;
            // A printed text stays in the list, but is made anew so that its second field is
            // false. Its words were copied first, because text points into the step that is
            // overwritten here.
            if (question.printed) {
                *step = step::Text{question.text, false, text->at_once};
            } else {
                // The base of a reverse iterator lies one place behind its element, so the next
                // one's base is the element itself. Erasing invalidates the iterators, which is
                // why the function returns right after.
                steps.erase(std::next(step).base());
            }
            return question;
        }
        // An answer given behind the text belongs to that text, so it cannot serve a second
        // question.
        if (step->as<step::Ask>() || step->as<step::Choice>()) {
            break;
        }
        // A wait behind the text means that it is on the screen before the question opens.
        question.printed |= step->as<step::Wait>() != nullptr;
    }
    return std::nullopt;
}

bool ask_yes_or_no(Resolution& to, const ScriptNode& node) {
    // If the answer is already known, its arm is resolved in place and no question is queued.
    if (node.get(Node::ANSWERED) && to.run.said_yes) { // whoever spoke before has asked
        return resolve(to, arm_of(node, *to.run.said_yes ? Arm::YES : Arm::NO));
    }
    auto question = take_question(to.steps);
    const auto asks = [](const Step& step) {
        return step.as<step::Ask>() || step.as<step::Choice>();
    };
    // The remembered question is used again only if no other question is waiting among the steps.
    // It counts as printed, so its words are not taken from the list.
    if (!question && !to.run.question.empty() &&
        std::ranges::none_of(to.steps, asks)) { // once more
        question = Question{to.run.question, true};
    }
    if (!question) { // without words nobody is asked, which matters only where an answer does
        return arm_of(node, Arm::YES).empty() && arm_of(node, Arm::NO).empty();
    }
    // Each arm learns which answer led to it and what was asked, so nodes inside can rely on the
    // answer or ask again. The run of this Resolution stays as it was.
    const auto answer = [&](Arm arm) {
        NodeRun run = to.run;
        run.said_yes = arm == Arm::YES;
        run.question = question->text;
        return resolve_apart(to, arm_of(node, arm), std::move(run));
    };
    auto yes = answer(Arm::YES), no = answer(Arm::NO);
    if (!yes || !no) {
        return false;
    }
    to.steps.push_back(step::Choice{std::move(question->text), std::move(*yes), std::move(*no),
                                    question->printed});
    return true;
}

/// What stands in the rows: items of the bag, or fixed words.
struct Row {
    std::string text;
    // Fixed words keep -1, so a test for an item of the bag does not match them.
    int item = -1;
};
std::vector<Row> rows_of(const Resolution& to, const ScriptNode& node) {
    std::vector<Row> rows;
    if (!node.has(Node::FILTER)) {
        for (const Value& entry : node.get(Node::ENTRIES)) {
            rows.push_back({as_text(entry)});
        }
        return rows;
    }
    // Rows follow the order of the filter and leave out what the bag of this run lacks. With a
    // filter of 5, 6, 7 and a bag holding 6 and 7, row 0 is item 6 and row 1 is item 7.
    for (const Value& value : node.get(Node::FILTER)) {
        const int item = as_small_int(value);
        if (to.run.bag.of(item) > 0) {
            rows.push_back({to.data().items().item(item).name, item});
        }
    }
    return rows;
}

/// A menu that opens again after each answer, until somebody leaves it.
struct AnsweringMenu {
    RuntimeRequest::Values request;
    std::vector<Steps> answers; ///< by row; none: the row leaves
    Steps left;                 ///< follow then
};
// The menu opens itself again through its callback. The next Ask is made only when an answer
// arrives, so this does not recurse without end. The callbacks share one const menu, which lives
// as long as one of them does.
step::Ask open(std::shared_ptr<const AnsweringMenu> menu) {
    return {menu->request, [menu](Gen1World&, const RuntimeAnswer& answer) {
                const int row = answer.row.value_or(-1);
                // No row, a row past the end and a row without steps all leave the menu.
                if (row < 0 || row >= std::ssize(menu->answers) ||
                    menu->answers[static_cast<std::size_t>(row)].empty()) {
                    return menu->left;
                }
                // The answer is copied, since the same row may be chosen again and must not gain a
                // second reopening.
                Steps steps = menu->answers[static_cast<std::size_t>(row)];
                steps.push_back(open(menu));
                return steps;
            }};
}

bool add_help(Resolution& to, const ScriptNode& node) {
    requests::ScriptMenu request{
        .text = node.get(Node::PROMPT),
        .menu = {{"box", node.get(Node::BOX)}, {"rows", node.get(Node::ROWS)}}};
    for (const Value& column : node.get(Node::GRID)) {
        request.grid.push_back(numbers_of(column));
    }
    AnsweringMenu menu{std::move(request), {}, {}};
    // Either each row shows an entry for a species or, if there are none, a reply. Both fill the
    // answers in the order of the rows.
    const List& species = node.get(Node::VELLDEX);
    for (const Value& entry : species) {
        menu.answers.push_back({step::Ask{requests::VelldexEntry{as_small_int(entry)}, {}}});
    }
    if (species.empty()) {
        for (const Value& reply : node.get(Node::REPLIES)) {
            menu.answers.push_back({step::Text{as_text(reply)}});
        }
    }
    // Clearing a row makes open treat it as leaving, so this must come after the answers are
    // filled. With three replies and a QUIT of 2, the third row leaves. Numbers outside the rows
    // are skipped.
    for (const int row : numbers_of(Value(node.get(Node::QUIT)))) {
        if (row >= 0 && row < std::ssize(menu.answers)) {
            menu.answers[static_cast<std::size_t>(row)].clear();
        }
    }
    to.steps.push_back(open(std::make_shared<const AnsweringMenu>(std::move(menu))));
    return true;
}

bool add_list(Resolution& to, const ScriptNode& node) {
    // What follows the list is resolved first, as it becomes the steps for leaving; if that fails,
    // nothing is queued.
    auto done = resolve_apart(to, arm_of(node, Arm::DONE));
    if (!done) {
        return false;
    }
    requests::ScriptList list;
    AnsweringMenu menu{{}, {}, std::move(*done)};
    // Each row adds one name and one answer, so that the chosen index fits both. No answer is
    // empty here, so the list is left by cancelling.
    for (const Value& value : node.get(Node::ROWS)) {
        const Record& row = as_record(value);
        list.rows.push_back(to.data().items().item(Node::read(row, Node::ITEM)).name);
        menu.answers.push_back({text_step(to, Node::read(row, Node::TEXT))});
    }
    menu.request = std::move(list);
    to.steps.push_back(open(std::make_shared<const AnsweringMenu>(std::move(menu))));
    return true;
}

/// What follows is resolved for each row, and for whoever leaves the menu.
bool add_menu(Resolution& to, const ScriptNode& node) {
    const std::vector<Row> rows = rows_of(to, node);
    if (rows.empty()) {
        return false;
    }
    std::vector<Steps> arms;
    // The loop goes one past the rows on purpose, and that last pass is for cancelling. Two rows
    // make three arms: 0 and 1 for the rows, 2 for whoever cancels.
    for (int row = 0; row <= std::ssize(rows); ++row) {
        NodeRun run = to.run;
        run.menu = row < std::ssize(rows)
                       ? NodeRun::Menu{row, rows[static_cast<std::size_t>(row)].item}
                       : NodeRun::Menu{.cancelled = true};
        auto arm = resolve_apart(to, {}, std::move(run));
        if (!arm) {
            return false;
        }
        arms.push_back(std::move(*arm));
    }
    // The text is taken out only after all arms have been resolved, so a failure above leaves the
    // steps untouched. A menu may also stand without a text.
    const Question question = take_question(to.steps).value_or(Question());
    requests::ScriptMenu request{
        .text = question.printed ? std::string() : question.text,
        .menu = {{"box", node.get(Node::BOX)}, {"labels", node.get(Node::LABELS)}}};
    if (node.has(Node::ENTRIES_AT)) {
        request.menu["entries_at"] = node.get(Node::ENTRIES_AT);
    }
    // This refers to a list inside the request, so it has to be filled before the request is moved
    // into the step.
    List& shown = request.menu["rows"].emplace_array();
    for (const Row& row : rows) {
        shown.push_back(Record{{"text", row.text}});
    }
    to.steps.push_back(step::Ask{
        std::move(request), [arms](Gen1World&, const RuntimeAnswer& answer) {
            // The last arm is the one for cancelling. With three arms, row 1 takes arms[1], while
            // -1, 2 or 5 take arms[2], so the index stays within the list.
            const int row = answer.row.value_or(-1), cancel = static_cast<int>(arms.size()) - 1;
            return arms[static_cast<std::size_t>(row >= 0 && row < cancel ? row : cancel)];
        }});
    return true;
}

// Reports that the node cannot be resolved, as the other handlers do with false, and queues
// nothing.
bool refuse(Resolution&, const ScriptNode&) {
    return false;
}

constexpr NodeRow MENU_NODES[] = {
    {NodeOp::CHOICE, ask_yes_or_no},
    {NodeOp::MENU, add_menu},
    {NodeOp::MENU_CANCEL,
     [](Resolution& to, const ScriptNode& node) {
         return take_side(to, node, to.run.menu.cancelled);
     }},
    {NodeOp::MENU_ROW,
     [](Resolution& to, const ScriptNode& node) {
         return take_side(to, node, to.run.menu.row == node.get(Node::ROW));
     }},
    {NodeOp::MENU_ITEM,
     [](Resolution& to, const ScriptNode& node) {
         return take_side(to, node, to.run.menu.item == node.get(Node::ITEM));
     }},
    {NodeOp::HELP_MENU, add_help},
    {NodeOp::LIST_MENU, add_list},
    {NodeOp::CARD_KEY_DOORS, refuse},
    {NodeOp::UNKNOWN, refuse},
};

} // namespace

std::span<const NodeRow> node_table::menus() {
    return MENU_NODES;
}

} // namespace tavrel
