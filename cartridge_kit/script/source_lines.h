#pragma once

#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace tavrel {

/// A line of a source file without its indentation and its remark.
struct SourceLine {
    int number = 0;
    int indent = 0;
    std::string text; ///< empty for a blank line
};

/// A line together with what is indented further below it.
struct Statement {
    int line = 0;
    std::string_view text;
    std::span<const SourceLine> below; ///< without blank lines at its ends
};

/// "//" begins a remark.
std::vector<SourceLine> read_lines(std::string_view source);

/// Cuts lines into statements. Their indentation is that of the first one; a line between two
/// levels ends up as a statement of its own, for the reader to refuse.
std::vector<Statement> statements_of(std::span<const SourceLine> lines);

/// The words of a line; commas count as blanks.
std::vector<std::string_view> words_of(std::string_view text);

/// The same for a statement: at least one word, which may be empty.
std::vector<std::string_view> words_of(const Statement& statement);

/// A word as messages to writers show it.
std::string in_quotes(std::string_view word);

} // namespace tavrel
