#include "wordproc/formats/html/reading/parser.h"

#include <unordered_map>

#include "wordproc/formats/text/encodings.h"

namespace quillbox::wp::html {
namespace {

// clang-format off
enum class Role {
  // Those that may stand in the head.
  Html, Head, Title, BaseFont, Style, Font, Small, Span, Anchor, Image, Control, LineBreak, Rule,
  // These begin the body, also where its tag is missing.
  Body, Paragraph, Item, Heading, Nesting, Alignment, Preformatted, Table, Row, Cell,
  Block,  // it has no look of its own here, but its text stands apart
};
// clang-format on

}  // namespace

struct Parser::Element {
  Role role;
  int detail = 0;  // a style, a level, a kind of nesting or an alignment
};

namespace {

const Parser::Element* FindElement(const std::string& name) {
  using enum Role;
  constexpr auto nesting = [](Blocks::Nesting kind) { return Parser::Element{Nesting, static_cast<int>(kind)}; };
  // clang-format off
  static const std::unordered_map<std::string, Parser::Element> kElements = {
      {"html", {Html}}, {"head", {Head}}, {"title", {Title}}, {"basefont", {BaseFont}}, {"body", {Body}},
      {"b", {Style, afsBold}}, {"strong", {Style, afsBold}}, {"i", {Style, afsItalic}}, {"em", {Style, afsItalic}},
      {"u", {Style, afsUnderline}}, {"s", {Style, afsStrikeOut}}, {"strike", {Style, afsStrikeOut}},
      {"sub", {Style, afsSub}}, {"sup", {Style, afsSuper}}, {"font", {Font}}, {"small", {Small}}, {"span", {Span}}, {"a", {Anchor}},
      {"img", {Image}}, {"input", {Control}}, {"textarea", {Control}}, {"select", {Control}},
      {"br", {LineBreak}}, {"hr", {Rule}}, {"p", {Paragraph}}, {"li", {Item}}, {"pre", {Preformatted}},
      {"h1", {Heading, 1}}, {"h2", {Heading, 2}}, {"h3", {Heading, 3}}, {"h4", {Heading, 4}},
      {"h5", {Heading, 5}}, {"h6", {Heading, 6}}, {"h7", {Heading, 7}}, {"h8", {Heading, 8}},
      {"div", nesting(Blocks::Nesting::Division)}, {"ul", nesting(Blocks::Nesting::Bullets)},
      {"ol", nesting(Blocks::Nesting::Numbers)}, {"dl", nesting(Blocks::Nesting::Definitions)},
      {"left", {Alignment, paralLeft}}, {"center", {Alignment, paralCenter}}, {"right", {Alignment, paralRight}},
      {"justify", {Alignment, paralBlock}}, {"justified", {Alignment, paralBlock}},
      {"table", {Table}}, {"tr", {Row}}, {"td", {Cell, paralLeft}}, {"th", {Cell, paralCenter}},
      {"address", {Block}}, {"article", {Block}}, {"aside", {Block}}, {"blockquote", {Block}},
      {"caption", {Block}}, {"dd", {Block}}, {"details", {Block}}, {"dt", {Block}}, {"fieldset", {Block}},
      {"figcaption", {Block}}, {"figure", {Block}}, {"footer", {Block}}, {"form", {Block}}, {"header", {Block}},
      {"legend", {Block}}, {"main", {Block}}, {"nav", {Block}}, {"option", {Block}}, {"section", {Block}},
      {"summary", {Block}}};
  // clang-format on
  const auto found = kElements.find(name);
  return found == kElements.end() ? nullptr : &found->second;
}

}  // namespace

void Parser::Run() {
  using Kind = Token::Kind;
  while (tokens_.Next().kind != Kind::End) {
    const Token& token = tokens_.Current();
    switch (token.kind) {
      case Kind::Text: flow_.TakeText(token.source); break;
      case Kind::Character: ReadCharacter(token.character); break;
      case Kind::UnknownEntity: objects_.KeepUnknown(token); break;
      case Kind::Comment:
        if (token.name.empty()) objects_.KeepComment(token.source);
        break;
      default: ReadTag(token); break;
    }
    flow_.reader.ReportPosition(tokens_.Position());
  }
  if (flow_.capturing) flow_.capturing->HTMLTagContinues("/" + flow_.capturing_tag);
  inlines_.EndAnchor();
  if (flow_.in_cell) tables_.EndRow();
}

void Parser::ReadCharacter(char32_t code_point) {
  std::u16string chars;
  AppendCodePoint(code_point, chars);
  flow_.TakeText(chars);
}

void Parser::ReadTag(const Token& tag) {
  const bool starts = tag.kind == Token::Kind::StartTag;
  if (flow_.capturing) {
    if (!flow_.capturing->HTMLTagContinues(starts ? tag.name : "/" + tag.name)) {
      flow_.capturing = nullptr;
      flow_.reader.KeepWhiteSpace = false;
    }
    if (starts) return;
  }
  const Element* element = FindElement(tag.name);
  if (!element || element->role == Role::Block) objects_.KeepUnknown(tag);
  if (!element) return;
  if (starts && element->role >= Role::Body) flow_.in_head = flow_.in_title = false;
  starts ? ReadStartTag(tag, *element) : ReadEndTag(tag, *element);
}

void Parser::ReadStartTag(const Token& tag, const Element& element) {
  switch (element.role) {
    case Role::Html: return;
    case Role::Head: flow_.in_head = !flow_.in_cell; return;
    case Role::Title: return flow_.StartTitle();
    case Role::Body: flow_.PartWords(); return objects_.ReadBackground(tag);
    case Role::BaseFont: return inlines_.BaseFont(tag);
    case Role::Style: return inlines_.Switch(static_cast<TOneWrtStyle>(element.detail), true);
    case Role::Font: return inlines_.Font(tag);
    case Role::Small: return inlines_.Small(true);
    case Role::Span: return inlines_.Span(tag);
    case Role::Anchor: return inlines_.Anchor(tag);
    case Role::Preformatted: return inlines_.Preformatted(true);
    case Role::Image: return objects_.InsertImage(tag);
    case Role::Control: return objects_.InsertControl(tag);
    case Role::Rule: return objects_.InsertRule(tag);
    case Role::LineBreak: return blocks_.BreakLine();
    case Role::Paragraph: return blocks_.BeginParagraph(tag);
    case Role::Item: return blocks_.BeginItem(tag);
    case Role::Heading: return blocks_.BeginHeading(tag, element.detail);
    case Role::Nesting: return blocks_.Open(tag, static_cast<Blocks::Nesting>(element.detail));
    case Role::Alignment: return blocks_.Align(static_cast<TParAlign>(element.detail), true);
    case Role::Block: return flow_.StartParagraph();
    case Role::Table: return tables_.Begin(tag);
    case Role::Row: return tables_.BeginRow(tag);
    case Role::Cell:
      blocks_.EndBlock();
      tables_.BeginCell(tag, static_cast<TParAlign>(element.detail));
      return blocks_.BeginCellText(tag);
  }
}

void Parser::ReadEndTag(const Token& tag, const Element& element) {
  switch (element.role) {
    case Role::Html: flow_.in_head = true; return;  // what follows the page is none of it
    case Role::Head: flow_.in_head = flow_.in_title = false; return;
    case Role::Title: return flow_.EndTitle();
    case Role::Style: return inlines_.Switch(static_cast<TOneWrtStyle>(element.detail), false);
    case Role::Font: return inlines_.Font(tag);
    case Role::Small: return inlines_.Small(false);
    case Role::Span: return inlines_.Span(tag);
    case Role::Anchor: return inlines_.EndAnchor();
    case Role::Preformatted: return inlines_.Preformatted(false);
    case Role::Control: return flow_.PartWords();
    case Role::Paragraph:
    case Role::Item:
    case Role::Heading:
    case Role::Cell: return blocks_.EndBlock();
    case Role::Nesting: return blocks_.Close();
    case Role::Alignment: return blocks_.Align(paralLeft, false);
    case Role::Block: return flow_.StartParagraph();
    case Role::Table: blocks_.EndBlock(); return tables_.End();
    case Role::Row: return tables_.EndRow();
    default: return;
  }
}

}  // namespace quillbox::wp::html
