/*
 * Ties RowSource to GameTables: numbered() supplies listed rows, and content_stamp() tells a
 * RowTable when a kept row is out of date.
 */
#include "game/data/row_table.h"

#include "game/data/game_tables.h"

namespace tavrel {

RowSource::RowSource(const GameTables& tables, ContentKind kind, Section section)
    : RowSource(tables, [&tables, kind, section](std::int64_t number) {
          return tables.numbered(kind, section, number);
      }) {}

RowSource::Stamp RowSource::stamp() const {
    return tables_.content_stamp();
}

} // namespace tavrel
