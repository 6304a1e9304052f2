#pragma once

#include <initializer_list>

namespace quillbox::spelling {

enum TSpellOption {
  soLiveSpelling,
  soLiveCorrect,
  soUpcase,  // these six: such words are not checked
  soNumbers,
  soHTML,
  soInternet,
  soQuoted,
  soAbbreviations,
  soPrimaryOnly,  // suggestions come from the main dictionaries alone
  soRepeated,
  soUser1,
  soUser2,
  soUser3,
  soUser4,
};

enum TSpellDialogCommand {
  sdcIgnore,
  sdcIgnoreAll,
  sdcChange,
  sdcChangeAll,
  sdcAdd,
  sdcAutoCorrect,
  sdcUndo,
  sdcHelp,
  sdcCancel,
  sdcOptions,
  sdcCustomDictionary,
  sdcCustomDictionaries,
  sdcConfigOK,
  sdcAddedEdit,
  sdcAutoCorrectEdit,
  sdcExcludedEdit,
  sdcInternalEdit,
  sdcMainDictFolderBrowse,
  sdcResetDefaults,
};

template <class Member>
class SetOf {
 public:
  constexpr SetOf() = default;
  constexpr SetOf(std::initializer_list<Member> members) {
    for (const Member member : members) Set(member, true);
  }
  static constexpr SetOf FromBits(unsigned bits) {
    SetOf set;
    set.bits_ = bits;
    return set;
  }
  static constexpr SetOf UpTo(Member last) { return FromBits((2U << last) - 1); }
  constexpr unsigned Bits() const { return bits_; }
  constexpr bool Has(Member member) const { return (bits_ >> member & 1) != 0; }
  constexpr void Set(Member member, bool on) { bits_ = on ? bits_ | 1U << member : bits_ & ~(1U << member); }
  friend bool operator==(SetOf, SetOf) = default;

 private:
  unsigned bits_ = 0;
};
using TSpellOptions = SetOf<TSpellOption>;
using TSpellDialogCommands = SetOf<TSpellDialogCommand>;

enum TConfigStorage { csFile, csRegistry, csCallback, csNone };
enum TSpellUI { suiDialog, suiSilent };
enum TSpellEndMessage { emNever, emAlways, emExceptCancel, emNoDialog };  // the last: when the dialog was seen
enum TSpellEndPosition { epHome, epOriginal, epNoModify };

enum class TWordCheckType { Accepted, Excluded, AutoCorrect, Misspelled, Repeated };
enum class TSpellAction { Ignore, IgnoreAll, Change, ChangeAll, Add, AutoCorrect };

// What a parser is told about a change, an ignored word and an undo.
enum : int { kChanged, kChangedAll, kAutoCorrected, kChangeUndone, kChangeAllUndone, kAutoCorrectUndone };
enum : int { kIgnored = 10, kIgnoredAll, kAdded };
enum : int { kUndoRecorded, kBeforeUndo, kAfterUndo };

}  // namespace quillbox::spelling
