// Configuration tables: tables/NAME.tsv, whose form tables/README.md explains, becomes "Config/NAME". The
// columns are those of the message MetaNAME in src/schema/tables. Where one of them is "cn", there is a second
// table, "Config/Chinese/NAME", with its texts in place of those of "desc".
#include <optional>
#include <unordered_map>

#include "config/ItemTables.h"
#include "engine/base/Pattern.h"
#include "engine/base/Text.h"
#include "engine/base/WrittenText.h"
#include "schema/Files.h"
#include "schema/IMessage.h"
#include "schema/TableRow.h"
#include "schema/Visit.h"
#include "tools/content/Plan.h"

namespace Content {

using namespace Engine;
using Schema::Description;

namespace {

struct Cell {
  std::string text;
  int line = 1, column = 1;
};
using Line = std::vector<Cell>;

// Cells stand between tabs. One that begins with a quote ends with the next quote that is not doubled, as
// spreadsheets write cells with line breaks or quotes.
class Sheet {
 public:
  explicit Sheet(const Source& source) : source(source), text(AsWrittenText(source.bytes)) {
    while (at < text.size()) {
      Line cells = ReadLine();
      bool isEmpty =
          std::all_of(cells.begin(), cells.end(), [](const Cell& cell) { return cell.text.empty(); });
      // ReadLine gives at least one cell, so cells[0] exists. Leaving out lines does not upset
      // complaints, as each cell knows its own line.
      if (!isEmpty && !cells[0].text.starts_with('#')) lines.push_back(std::move(cells));
    }
  }

  std::vector<Line> lines;  // without the empty ones and the remarks

 private:
  Line ReadLine() {
    Line cells{ReadCell()};
    while (at < text.size() && text[at] == '\t') {
      Advance();
      cells.push_back(ReadCell());
    }
    // Skips the line break. Two tabs in a row have an empty cell between them, and a tab at the
    // end of a line has one after it.
    if (at < text.size()) Advance();
    return cells;
  }

  Cell ReadCell() {
    Cell cell{"", line, column};
    if (at < text.size() && text[at] == '"') {
      ReadQuoted(cell);
    } else {
      while (!IsAtCellEnd()) cell.text += Advance();
      // Where lines end with \r\n, the \r is still here; ReadQuoted skips its own.
      if (cell.text.ends_with('\r')) cell.text.pop_back();
    }
    if (ToValidUtf8(cell.text) != cell.text)
      throw Mistake(source, cell.line, cell.column, "these letters are not UTF-8");
    // Trims first, so that a written \n at either end stays as a line break.
    cell.text = Replace(Trim(cell.text), "\\n", "\n");
    return cell;
  }

  void ReadQuoted(Cell& cell) {
    Advance();
    while (at < text.size()) {
      char letter = Advance();
      // A quote followed by another stands for one quote: "say ""hi""" becomes say "hi", and only
      // the last of the three quotes at its end closes the cell.
      if (letter == '"' && (at == text.size() || text[at] != '"')) {
        if (at < text.size() && text[at] == '\r') at++;
        if (!IsAtCellEnd()) throw Mistake(source, line, column, "a quote ends here, but not the cell");
        return;
      }
      if (letter == '"') Advance();
      cell.text += letter;
    }
    throw Mistake(source, cell.line, cell.column, "the quote has no end");
  }

  bool IsAtCellEnd() const { return at == text.size() || text[at] == '\t' || text[at] == '\n'; }
  // Line and column follow from the letter at `at`, so they are set before it moves on. At least
  // one letter must be left.
  char Advance() {
    column = text[at] == '\n' ? 1 : column + 1;
    line += text[at] == '\n';
    return text[at++];
  }

  const Source& source;
  std::string_view text;
  size_t at = 0;
  int line = 1, column = 1;
};

// Values

// Parts of a list, between ";"; a ";" within a part is written "\;".
std::vector<std::string> SplitList(std::string_view cell) {
  // An empty cell is an empty list, but a ";" at the end adds an empty part: a\;b;c gives "a;b"
  // and "c", while a; gives "a" and "".
  std::vector<std::string> parts;
  if (cell.empty()) return parts;
  parts.emplace_back();
  for (size_t i = 0; i < cell.size(); i++) {
    if (cell.substr(i).starts_with("\\;")) {
      parts.back() += cell[++i];
    } else if (cell[i] == ';') {
      parts.emplace_back();
    } else {
      parts.back() += cell[i];
    }
  }
  for (std::string& part : parts) part = Trim(part);
  return parts;
}

template <class T>
constexpr const char* kindName = "a number";
template <>
constexpr const char* kindName<int32_t> = "a whole number of 32 bits";
template <>
constexpr const char* kindName<int64_t> = "a whole number of 64 bits";
template <>
constexpr const char* kindName<bool> = "true or false";

template <class T>
void Parse(T& value, std::string_view text) {
  // Text comes first because a string can be resized too and would otherwise be taken for a list.
  if constexpr (std::is_same_v<T, std::string>) {
    value = text;
  } else if constexpr (std::is_arithmetic_v<T>) {
    std::optional<T> parsed;
    if constexpr (std::is_same_v<T, bool>) {
      parsed = ParseBool(text);
    } else {
      parsed = ParseNumber<T>(text);
    }
    if (!parsed) throw std::runtime_error("\"" + std::string(text) + "\" is not " + kindName<T>);
    value = *parsed;
  } else if constexpr (requires { value.resize(1); }) {
    std::vector<std::string> parts = SplitList(text);
    value.resize(parts.size());
    for (size_t i = 0; i < parts.size(); i++) Parse(value[i], parts[i]);
  } else {
    // This is a logic_error, which Fill does not catch: it concerns the schema and not a cell of
    // the table.
    throw std::logic_error("No table has a column of this kind");
  }
}

// Fields are filled in the order of the schema, and their count must match exactly: a tuple of
// three takes "1 2 3" but not "1 2".
void ParseTuple(void* tuple, const Description& schema, std::string_view text) {
  std::vector<std::string> parts = Split(text, " ", true);
  if (parts.size() != schema.fields.size())
    throw std::runtime_error("\"" + std::string(text) + "\" is not " +
                             ToText(uint64_t{schema.fields.size()}) + " numbers with spaces between them");
  for (size_t i = 0; i < parts.size(); i++)
    Schema::VisitField(tuple, schema.fields[i], [&](auto& value) { Parse(value, parts[i]); });
}

void ParseCell(void* row, const Schema::Field& field, const std::string& text) {
  // An empty cell leaves the field as Schema::New made it.
  if (text.empty()) return;
  if (field.Type() != Schema::Type::Tuple)
    return Schema::VisitField(row, field, [&](auto& value) { Parse(value, text); });
  char* value = static_cast<char*>(row) + field.offset;
  if (field.Shape() == Schema::Shape::Plain) return ParseTuple(value, *field.record, text);
  std::vector<std::string> parts = SplitList(text);
  // Tuples have no type here, only a size: "1 2;3 4" makes room for two, and the pointer steps
  // from one to the next by the record's size.
  char* tuple = Schema::ResizeTuples(value, *field.record, parts.size());
  for (const std::string& part : parts) {
    ParseTuple(tuple, *field.record, part);
    tuple += field.record->size;
  }
}

// Tables

class TableMaker {
 public:
  // Good for one Make: `named`, `keys` and `textKeys` collect what a table has used, and a second
  // run would find its first column named twice. Source and table are only referred to and must
  // outlive it.
  TableMaker(const Source& source, const Schema::Table& table, bool isChinese)
      : source(source), table(table), columns(*table.row), isChinese(isChinese) {}

  Bytes Make() {
    Sheet sheet(source);
    if (table.keyColumn < 0) return MakeSingleRow(sheet.lines);
    if (sheet.lines.empty()) throw Mistake(source, 1, "the row with the names of the columns is missing");
    return MakeRows(sheet.lines);
  }

 private:
  // A line for each column: its name and its value.
  Bytes MakeSingleRow(const std::vector<Line>& lines) {
    std::shared_ptr<void> row = Schema::New(columns);
    for (const Line& line : lines) {
      size_t column = FindColumn(line[0]);
      if (line.size() > 1) Fill(row.get(), column, line[1]);
    }
    Bytes bytes{1, 0, 0, 0};
    Schema::WriteRow(bytes, row.get(), columns);
    return bytes;
  }

  // The first line names the columns.
  Bytes MakeRows(const std::vector<Line>& lines) {
    std::vector<std::optional<size_t>> places;  // none for remarks
    for (const Cell& cell : lines[0]) {
      bool isRemark = cell.text.empty() || cell.text.starts_with('#');
      places.push_back(isRemark ? std::nullopt : std::optional(FindColumn(cell)));
    }
    Bytes bytes(4);
    // The count of rows, without the line of names, goes lowest byte first: 300 rows give 44, 1,
    // 0, 0.
    for (size_t i = 0; i < 4; i++) bytes[i] = static_cast<uint8_t>((lines.size() - 1) >> (8 * i));
    for (size_t i = 1; i < lines.size(); i++) {
      std::shared_ptr<void> row = Schema::New(columns);
      const Cell* key = nullptr;
      for (size_t k = 0; k < lines[i].size(); k++) {
        const Cell& cell = lines[i][k];
        // A row may be longer than the first line only by empty cells, as text there would belong
        // to no field and be lost.
        if (k >= places.size() && !cell.text.empty())
          throw Mistake(source, cell.line, cell.column, "this cell has no column");
        if (k >= places.size() || !places[k]) continue;
        Fill(row.get(), *places[k], cell);
        if (static_cast<int32_t>(*places[k]) == table.keyColumn) key = &cell;
      }
      // Comes after Fill, because CheckKey reads the key again and counts on its being a number.
      CheckKey(lines[i][0], key);
      CheckMeaning(lines[i], places);
      if (isChinese) Translate(row.get());
      Schema::WriteRow(bytes, row.get(), columns);
    }
    return bytes;
  }

  // What the client reads in a text when it loads the table, and could not start without.
  void CheckMeaning(const Line& line, const std::vector<std::optional<size_t>>& places) {
    // Gives nothing if the table has no such column, the sheet leaves it out or the row ends
    // before it; the checks that need the cell are then skipped.
    auto cellOf = [&](std::string_view column) -> const Cell* {
      for (size_t i = 0; i < std::min(line.size(), places.size()); i++)
        if (places[i] && columns.names[*places[i]] == column) return &line[i];
      return nullptr;
    };
    auto fail = [&](const Cell& cell, const std::string& complaint) {
      throw Mistake(source, cell.line, cell.column, "\"" + cell.text + "\" " + complaint);
    };
    if (const Cell* key = cellOf("keyID")) {
      // Finds doubles over the whole table, since textKeys outlives the row; an empty text counts
      // as a key too.
      auto [first, isNew] = textKeys.emplace(key->text, key->line);
      if (!isNew) fail(*key, "stands in line " + ToText(first->second) + " too");
    }
    const Cell *function = cellOf("function"), *amount = cellOf("param1");
    if (table.row->name == "MetaItem" && function && amount) {
      using Function = Game::Meta::MetaItem::ItemFunctionTypeEnum;
      constexpr Function withAmount[] = {Function::Resource_Gold,    Function::Resource_Diamond,
                                         Function::Stamina,          Function::Hero_EXP,
                                         Function::SpeedUp_Building, Function::SpeedUp_Train,
                                         Function::SpeedUp_Cure,     Function::War_Protected};
      auto kind = static_cast<Function>(ParseInt32(function->text).value_or(0));
      if (std::ranges::count(withAmount, kind) && !ParseInt64(amount->text))
        fail(*amount, "is not a whole number, and items of this function have an amount here");
    }
    const Cell* rewards = cellOf("content");
    if (table.row->name != "MetaReward" || !rewards) return;
    // "[1-20-300];[2-5-1]" passes and "[1-20]" does not; neither does a ";" at the end, which
    // leaves an empty part. An empty cell has no parts and passes.
    const Pattern form(R"(^\[\d+-\d+-\d+\]$)");
    for (const std::string& reward : SplitList(rewards->text))
      if (!form.Find(reward))
        fail(*rewards, "has a part that is not [kind-id-count]; between parts stands a \";\"");
  }

  void Translate(void* row) const {
    auto text = [&](std::string_view column) -> std::string& {
      // The row has no type, so the field is reached by its offset; both columns must exist and
      // hold text.
      size_t place = static_cast<size_t>(std::ranges::find(columns.names, column) - columns.names.begin());
      return *reinterpret_cast<std::string*>(static_cast<char*>(row) + columns.fields[place].offset);
    };
    if (!text("cn").empty()) text("desc") = text("cn");
  }

  // Also marks the name as used, so a second lookup of the same column is an error. MakeRows asks
  // for each heading that is no remark, MakeSingleRow for each line.
  size_t FindColumn(const Cell& cell) {
    for (size_t i = 0; i < columns.names.size(); i++) {
      if (columns.names[i] != cell.text) continue;
      auto [first, isNew] = named.emplace(cell.text, cell.line);
      if (!isNew) throw Mistake(source, cell.line, cell.column, "\"" + cell.text + "\" is named twice");
      return i;
    }
    throw Mistake(source, cell.line, cell.column, "there is no column \"" + cell.text + "\"");
  }

  void Fill(void* row, size_t column, const Cell& cell) {
    // The parsers know only the text; here the complaint gets its place and the name of the
    // column.
    try {
      ParseCell(row, columns.fields[column], cell.text);
    } catch (const std::runtime_error& error) {
      throw Mistake(source, cell.line, cell.column, std::string(columns.names[column]) + ": " + error.what());
    }
  }

  void CheckKey(const Cell& start, const Cell* key) {
    std::string name(columns.names[static_cast<size_t>(table.keyColumn)]);
    if (!key || key->text.empty())
      throw Mistake(source, start.line, start.column, "the " + name + " is missing");
    auto [first, isNew] = keys.emplace(*ParseInt32(key->text), key->line);
    if (!isNew)
      throw Mistake(source, key->line, key->column,
                    name + " " + key->text + " stands in line " + ToText(first->second) + " too");
  }

  const Source& source;
  const Schema::Table& table;
  const Description& columns;
  const bool isChinese;
  std::unordered_map<std::string, int> named;
  std::unordered_map<int32_t, int> keys;  // and their lines
  std::unordered_map<std::string, int> textKeys;
};

// The table of MetaItem is expected in tables/Item.tsv.
std::string FileOf(const Schema::Table& table) {
  return "tables/" + std::string(table.row->name.substr(4)) + ".tsv";  // without "Meta"
}

// A file in tables/ that fits no schema stops the planning, so a misspelt name does not go
// unnoticed.
const Schema::Table& TableOf(const Source& source) {
  for (const Schema::Table& table : Schema::Files::configuration)
    if (FileOf(table) == source.name) return table;
  throw Mistake(source, 1, "src/schema/tables has no table of this name");
}

}  // namespace

Bytes CompileTable(const Source& source, bool isChinese) {
  return TableMaker(source, TableOf(source), isChinese).Make();
}

bool PlanTable(Plan& plan, const Source& source) {
  if (!source.name.starts_with("tables/")) return false;
  const Schema::Table& table = TableOf(source);
  // Gives the product the key column and the form of the row, which come from the schema and not
  // from the source.
  const std::string form = ToText(table.keyColumn) + " " + Schema::FormOf(*table.row);
  auto add = [&](const std::string& path, bool isChinese) {
    // Holds the source by reference, so the source must live as long as the plan's products.
    // Mistakes in cells come up when this runs, not while planning.
    auto make = [&source, isChinese](const Product&) { return CompileTable(source, isChinese); };
    plan.products.push_back({path + ".bytes", {&source}, make, "text", {path}, form});
  };
  add("Config/" + source.Title(), false);
  if (std::ranges::count(table.row->names, "cn")) add("Config/Chinese/" + source.Title(), true);
  return true;
}

void RequireAllTables(Plan& plan) {
  // Sources are sorted by name, so the first at or after "tables/" tells whether there is a table
  // at all. Without one, nothing is required.
  auto first = plan.sources.lower_bound("tables/");
  if (first == plan.sources.end() || !first->first.starts_with("tables/")) return;
  std::string missing;
  // Only tables with a load position above 0 are required; all that are missing go into one
  // message.
  for (const Schema::Table& table : Schema::Files::configuration)
    if (table.loadPosition > 0 && !plan.Find(FileOf(table))) missing += " " + FileOf(table);
  if (!missing.empty())
    throw std::runtime_error("content/tables: the client does not start without" + missing);
}

}  // namespace Content
