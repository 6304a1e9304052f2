#include "engine/lemmatizer.h"

#include <gtest/gtest.h>

#include <cstdlib>
#include <sstream>

#include "engine/lemmatizer_rules.h"
#include "platform/base/ansi.h"
#include "platform/base/errors.h"
#include "platform/base/files.h"
#include "spell/dictionary_compiler.h"

namespace quillbox {
namespace {

class LemmatizerTest : public testing::Test {
 protected:
  void TearDown() override { SetFolders({}); }

  std::string Save(const std::string& name, const std::string& text) {
    const std::string path = JoinPath(TempFolder(), name);
    SaveFile(path, text);
    return path;
  }
  std::string SaveWords(const std::string& name, std::vector<std::string> words) {
    return Save(name, CompileDictionary(std::move(words), {}));
  }
};

TEST_F(LemmatizerTest, AppliesRulesOnlyTowardsValidWords) {
  const std::string valid = SaveWords("valid.adm", {"run", "study", "sing"});
  const std::string base = SaveWords("base.adm", {"news"});
  TLemmatizer lemmatizer(
      Save("rules.lem", "[Exceptions]\r\nmice=MOUSE\r\nno rule\r\n[1]\r\nies=y\r\ning=\r\ns=\r\n[2]\r\n[3]\r\n" +
                            base + "\r\n[4]\r\n" + valid + "\r\n[5]\r\nstudy=WRONG\r\n"));
  struct {
    const char *word, *stem;
    int status;
  } cases[] = {
      {"STUDIES", "STUDY", 1}, {"running", "RUN", 2},    {"singing", "SING", 2},
      {"sing", "sing", -1},    {"MICE", "MOUSE", 100},   {"NEWS", "NEWS", 0},
      {"news", "news", 0},     {"Cities", "Cities", -1}, {"", "", -1},
  };
  for (const auto& c : cases) {
    EXPECT_EQ(lemmatizer.GetStem(c.word), c.stem);
    EXPECT_EQ(lemmatizer.Status(), c.status) << c.word;
  }
  EXPECT_EQ(lemmatizer.GetStemCase("Studies"), "Study");
  EXPECT_EQ(lemmatizer.GetStemCase("STUDIES"), "STUDY");
  EXPECT_EQ(lemmatizer.GetStemCase("studies"), "study");

  lemmatizer.KeepCase = true;
  EXPECT_EQ(lemmatizer.GetStem("studies"), "study");
  EXPECT_EQ(lemmatizer.GetStem("Mice"), "Mouse");
  EXPECT_EQ(lemmatizer.GetStem("STUDIES"), "STUDY");
}

TEST_F(LemmatizerTest, TakesTheSecondPassOnTheFirstOnesResult) {
  TLemmatizer lemmatizer(Save("two.lem", "[]\n[]\n's=\n[]\nies=y\ns=\n"));
  EXPECT_EQ(lemmatizer.GetStem("city's"), "CITY");
  EXPECT_EQ(lemmatizer.GetStem("sing"), "sing");
  EXPECT_EQ(lemmatizer.GetStem("studies's"), "STUDY");
  lemmatizer.KeepCase = true;
  for (const auto& [word, stem] : {std::pair{"McDonald's", "McDonald"}, {"DVDs", "DVD"}, {"iPhones", "iPhone"}})
    EXPECT_EQ(lemmatizer.GetStem(word), stem);
}

TEST_F(LemmatizerTest, PutsTheSeparateExceptionsFirst) {
  const std::string rules = Save("own.lem", "[Exceptions]\r\nmice=MOUSE\r\nfeet=FOOT\r\n");
  Save("own.lex", "Mice=RODENT\r\nCaf\xC3\xA9s=BAR\r\n");
  TLemmatizer lemmatizer(rules);
  EXPECT_EQ(lemmatizer.GetStem("mice"), "RODENT");
  EXPECT_EQ(lemmatizer.GetStem("feet"), "FOOT");
  EXPECT_EQ(lemmatizer.GetStem("caf\xE9s"), "BAR");
}

TEST_F(LemmatizerTest, TellsWhichWordListIsMissing) {
  TLemmatizer lemmatizer(Save("missing.lem", "[]\r\n[]\r\ning=\r\n[]\r\n[]\r\n[]\r\nnowhere.adm\r\n"));
  EXPECT_FALSE(lemmatizer.Loaded());
  EXPECT_EQ(lemmatizer.Messages(), std::vector<std::string>{"File nowhere.adm not found"});
  EXPECT_EQ(lemmatizer.GetStem("running"), "running");
  EXPECT_THROW(TLemmatizer("nowhere.lem"), EFOpenError);
  EXPECT_EQ(TLemmatizer(Save("empty.lem", "")).GetStem("running"), "running");
}

TEST_F(LemmatizerTest, ReadsScrambledLines) {
  EXPECT_EQ(ScrambleRuleLine("[Exceptions]", 0), "\x5C\x47\x7B\x67\x6A\x76\x7B\x71\x78\x78\x7E\x69");
  EXPECT_EQ(ScrambleRuleLine("ies=y", 3), "\x6D\x6A\x79\x44\x81");
  std::string all;
  for (int code = 31; code < 254; ++code) all += static_cast<char>(code);
  all += '\t';
  for (const int line : {0, 1, 223, 224, 100000}) {
    EXPECT_EQ(UnscrambleRuleLine(ScrambleRuleLine(all, line), line), all);
  }
  std::string file;
  int index = 0;
  for (const char* line : {"[Exceptions]", "mice=MOUSE", "[Rules]", "ies=y"})
    file += ScrambleRuleLine(line, index++) + "\r\n";
  TLemmatizer lemmatizer(Save("scrambled.lem", file));
  EXPECT_EQ(lemmatizer.GetStem("mice"), "MOUSE");
  EXPECT_EQ(lemmatizer.GetStem("studies"), "STUDY");
}

// The rules that come with the program, on words that each try something else.
TEST_F(LemmatizerTest, KnowsTheBaseFormsOfItsLanguages) {
  if (const char* build = std::getenv("QUILLBOX_BUILD")) {
    SetFolders({TempFolder(), JoinPath(NameFromSystem(build), "resources"), {}});
  }
  const std::pair<const char*, const char*> languages[] = {
      {"English",
       "running:run studies:study mice:mouse was:be better:better news:news sing:sing singing:sing boxes:box "
       "hoping:hope hopping:hop children:child women:woman policemen:policeman this:this his:his never:never "
       "knives:knife lives:life evening:evening buildings:building parking:parking planning:plan stopped:stop "
       "studied:study died:die dying:die buses:bus glasses:glass potatoes:potato happier:happy biggest:big "
       "older:old teacher:teacher teachers:teacher honest:honest tired:tired neighbours:neighbour "
       "organised:organise travelling:travel mother's:mother students':student companies':company left:leave "
       "thought:think economics:economics james:james mondays:monday smartphones:smartphone wandered:wander "
       "panicked:panic don't:don't cannot:cannot isn't:isn't doings:doings sheaves:sheaf wretched:wretched "
       "further:further findings:finding finding:find ratings:rating offerings:offering best:best"},
      {"French",
       "suis:être avons:avoir vont:aller mangeons:manger finissent:finir prenaient:prendre viendra:venir "
       "appelle:appeler achètent:acheter préfère:préférer voitures:voiture travaux:travail journaux:journal "
       "chevaux:cheval belles:beau nouvelle:nouveau petites:petit heureuses:heureux actrice:acteur "
       "première:premier "
       "ville:ville fille:fille porte:porte rues:rue marché:marché enfants:enfant président:président "
       "maintenant:maintenant tirait:tirer chante:chanter augmente:augmenter voisines:voisin yeux:œil soeurs:sœur "
       "vécu:vivre pas:pas bus:bus l'école:école d'étés:été j'aime:aimer jusqu'ici:ici aujourd'hui:aujourd'hui "
       "c'est:être rentrait:rentrer durent:durer savons:savoir seconde:seconde contente:content contentes:content "
       "content:content enceinte:enceinte ravie:ravi reconnaissante:reconnaissant patronne:patron nue:nu "
       "gosse:gosse dingue:dingue copine:copain retraitée:retraité employées:employé cousine:cousin fait:faire "
       "mes:mon jalouse:jaloux polis:poli cité:cité dessert:dessert vacances:vacances préfèrerais:préférer "
       "marie:marier mécontente:mécontent confiante:confiant avalent:avaler loge:loger entraine:entraîner "
       "iles:île été:être l'été:été paie:payer manque:manquer flaques:flaque encombrants:encombrant "
       "reçu:recevoir reçus:recevoir permis:permettre"},
      {"Spanish",
       "es:ser tengo:tener fuimos:ser quiero:querer puedo:poder durmieron:dormir juegan:jugar busqué:buscar "
       "empecé:empezar leyeron:leer construyen:construir dijeron:decir trabaja:trabajar gusta:gustar vivimos:vivir "
       "salen:salir existe:existir calles:calle ciudades:ciudad felices:feliz canciones:canción autobuses:autobús "
       "nuevas:nuevo buena:bueno alemanas:alemán casas:casa cosas:cosa vida:vida trabajo:trabajo mercado:mercado "
       "niñas:niño hija:hijo cansada:cansado llamarse:llamar abierto:abierto para:para meses:mes intereses:interés "
       "debe:deber haces:hacer quieres:querer habla:hablar lleva:llevar saca:sacar saco:saco afecta:afectar "
       "cuida:cuidar vendemos:vender pienso:pensar prohíbe:prohibir desayunan:desayunar a:a o:o e:y dime:decir "
       "dinos:decir creas:creer mueres:morir mueras:morir salgas:salir empieces:empezar tomes:tomar mientes:mentir "
       "tele:tele bus:bus fan:fan sida:sida reina:reina desgraciado:desgraciado afortunadas:afortunado "
       "cuesta:costar cara:caro otras:otro cerca:cerca hecho:hacer sé:saber ama:ama podéis:poder "
       "atendemos:atender rendía:rendir fuera:fuera cruces:cruce condones:condón gotera:gotera vírgenes:virgen "
       "conflictivas:conflictivo estado:estado falta:faltar cacas:caca papeleras:papelera"},
  };
  for (const auto& [language, pairs] : languages) {
    TLemmatizer lemmatizer(ResourceFile(std::string("Proof\\") + language + ".lem"));
    ASSERT_TRUE(lemmatizer.Loaded());
    std::istringstream words(Utf8ToAnsi(pairs));
    for (std::string pair; words >> pair;) {
      const size_t colon = pair.find(':');
      const std::string word = pair.substr(0, colon), base = pair.substr(colon + 1);
      EXPECT_EQ(AnsiLowerCase(lemmatizer.GetStem(AnsiUpperCase(word))), base) << word;
      EXPECT_EQ(AnsiLowerCase(lemmatizer.GetStem(word)), base) << word;
    }
  }

  // A plural has no plural of its own, which would make the entry CRISES mean no "crisis".
  const std::pair<const char*, const char*> plurals[] = {{"English", "CRISES"}, {"English", "RATINGS"},
                                                         {"French", "YEUX"},    {"French", "MOEURS"},
                                                         {"Spanish", "GOLES"},  {"Spanish", "ACTRIZ"}};
  for (const auto& [language, word] : plurals)
    EXPECT_NE(
        TLemmatizer(ResourceFile(std::string("Proof\\") + language + ".lem")).GetStem(word + std::string("S")),
        word);

  TLemmatizer spanish(ResourceFile("Proof\\Spanish.lem"));
  for (const char* word : {"vírgenes", "conflictivas", "entrenadora", "quedaros"})
    EXPECT_TRUE(spanish.Knows(Utf8ToAnsi(word))) << word;
  EXPECT_FALSE(spanish.Knows("pajaros"));
  EXPECT_TRUE(TLemmatizer(ResourceFile("Proof\\French.lem")).Knows("internet"));
}

}  // namespace
}  // namespace quillbox
