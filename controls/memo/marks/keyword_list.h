#pragma once

#include <memory>
#include <string>
#include <unordered_map>

#include "controls/memo/marks/keyword_search.h"
#include "controls/memo/marks/rules.h"
#include "platform/base/lists.h"

namespace quillbox::memo {

using KeywordInfo = RuleInfo;

// Words that are shown in a style and colours of their own wherever they stand. Of two that
// overlap in a text the earlier one in the list wins.
class TKeywordList : public TStringList {
 public:
  int AddKeyWord(const std::string& key, unsigned options, unsigned style, int context, int cursor,
                 TColor background, TColor text_color);
  KeywordInfo GetKeyInfo(int index) const;  // all zero for a key that was added as a plain string
  void SetKeyInfo(int index, const KeywordInfo& info);
  void SetUpperCaseType(TpmUpperCase how);

  void Clear() override;
  void Delete(int index) override;
  void Assign(const TPersistent& source) override;  // from another keyword list only
  void DefineProperties(TFiler& filer) override;    // "Strings"

  // Made at the first use after a change.
  const KeywordSearch& Search();

 protected:
  void Changed() override;

 private:
  struct InfoObject : TObject {
    KeywordInfo info;
  };
  int AddKey(const std::string& key, const KeywordInfo& info);

  std::unordered_map<const TObject*, std::unique_ptr<InfoObject>> infos_;  // the objects of the items
  TpmUpperCase upper_case_ = pmuAscii;
  std::unique_ptr<KeywordSearch> search_;
};

}  // namespace quillbox::memo
