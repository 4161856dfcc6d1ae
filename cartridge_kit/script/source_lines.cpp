/*
 * Breaks a script's source into lines, groups these by indentation into statements, and cuts
 * statements into words. Statements and words are views into the strings of the SourceLines, so
 * the vector from read_lines() must outlive them unchanged. Grouping goes one level deep; what
 * lies below a statement can be passed to statements_of() again.
 */
#include "cartridge_kit/script/source_lines.h"

#include <algorithm>

#include "game/core/text.h"

namespace tavrel {

std::vector<SourceLine> read_lines(std::string_view source) {
    constexpr int TAB = 4;
    std::vector<SourceLine> lines;
    for (const std::string& raw : split_text(source, '\n')) {
        SourceLine& line = lines.emplace_back();
        // Blank lines get an entry too, so numbers count from 1 as in the source.
        line.number = static_cast<int>(lines.size());
        line.text = trimmed(std::string_view(raw).substr(0, raw.find("//")));
        for (const char c : raw) {
            if (c != ' ' && c != '\t') {
                break;
            }
            // A tab goes to the next multiple of four: from column 2 it adds 2, from column 4 it
            // adds 4.
            line.indent += c == ' ' ? 1 : TAB - line.indent % TAB;
        }
    }
    return lines;
}

std::vector<Statement> statements_of(std::span<const SourceLine> lines) {
    std::vector<Statement> statements;
    for (std::size_t at = 0; at < lines.size();) {
        const SourceLine& line = lines[at++];
        if (line.text.empty()) {
            continue;
        }
        const std::size_t first = at;
        std::size_t end = at;
        for (; at < lines.size() && (lines[at].text.empty() || lines[at].indent > line.indent);
             ++at) {
            if (!lines[at].text.empty()) {
                // Blank lines count only once a deeper line follows them, which keeps them off the
                // end.
                end = at + 1;
            }
        }
        statements.push_back({line.number, line.text, lines.subspan(first, end - first)});
    }
    return statements;
}

std::vector<std::string_view> words_of(std::string_view text) {
    constexpr std::string_view BLANKS = " \t,";
    std::vector<std::string_view> words;
    for (std::size_t from; (from = text.find_first_not_of(BLANKS)) != text.npos;) {
        text.remove_prefix(from);
        const std::size_t end = std::min(text.find_first_of(BLANKS), text.size());
        words.push_back(text.substr(0, end));
        text.remove_prefix(end);
    }
    return words;
}

std::vector<std::string_view> words_of(const Statement& statement) {
    std::vector<std::string_view> words = words_of(statement.text);
    // A lone comma gives no words; the empty one added here lets callers read the first unchecked.
    words.resize(std::max<std::size_t>(words.size(), 1));
    return words;
}

std::string in_quotes(std::string_view word) {
    return '"' + std::string(word) + '"';
}

} // namespace tavrel
