#include "analysis/discriminant/listing.h"

#include <algorithm>

#include "analysis/numeric/number_fields.h"
#include "platform/base/numbers.h"

namespace quillbox {
namespace {

std::string Field(double value, int width, int decimals) {
  return FormatNumberField(width, decimals, value, LeadingZero::Drop);
}

std::vector<std::string> NumbersFromOne(int count) {
  std::vector<std::string> numbers;
  for (int i = 1; i <= count; ++i) numbers.push_back(IntToStr(i));
  return numbers;
}

// Writes the blocks of the listing, each on request.
class ListingWriter {
 public:
  ListingWriter(const GroupMoments& moments, const DiscriminantFunctions& functions,
                std::vector<std::string>& lines)
      : moments_(moments), functions_(functions), lines_(lines) {}

  void Title() {
    const WilksTest& test = functions_.wilks;
    Add({"DISCRIMINANT FUNCTION ANALYSIS", "", "   Wilks's Lambda    Chi-Square    df        Sig.", "",
         Field(test.lambda, 13, 3) + Field(test.chi_squared, 16, 3) + Field(test.df, 8, 0) +
             Field(test.probability, 12, 3)});
  }

  // What the reader cannot know from the options.
  void Remarks(const DiscriminantCases& data) {
    Enumeration("Left out for want of variance within the groups:", moments_.constant);
    Enumeration("Left out because they follow from the other predictors:", moments_.redundant);
    if (data.groups == NumbersFromOne(moments_.GroupCount())) return;
    std::vector<std::string> groups;
    for (int g = 0; g < moments_.GroupCount(); ++g) groups.push_back(IntToStr(g + 1) + " = " + data.groups[g]);
    Enumeration("Groups:", groups);
  }

  void Eigenvalues() {
    Add({"", "EIGENVALUES", "", "   Function   Root   % Variance   Canonical R   Chi-Squared  D.F.    Prob.", ""});
    int number = 0;
    for (const DiscriminantFunction& f : functions_.functions) {
      Add({Field(++number, 7, 0) + Field(f.root, 11, 3) + Field(f.percent, 11, 1) + "%" +
           Field(f.canonical_r, 12, 3) + Field(f.chi_squared, 15, 3) + Field(f.df, 7, 0) +
           Field(f.probability, 9, 3)});
    }
  }

  void UnivariateTests() {
    Add({"", "UNIVARIATE TEST OF EQUALITY OF GROUP MEANS", "",
         "            Variable  Wilks' Lambda   F       df1    df2       Sig.", ""});
    const std::string degrees =
        Field(moments_.GroupCount() - 1, 7, 0) + Field(moments_.case_count - moments_.GroupCount(), 7, 0);
    for (int i = 0; i < moments_.PredictorCount(); ++i) {
      const UnivariateTest& test = functions_.univariate[i];
      Add({RightJustifyName(moments_.predictors[i], 20) + Field(test.wilks_lambda, 11, 3) + Field(test.f, 11, 3) +
           degrees + Field(test.probability, 11, 3)});
    }
  }

  // The predictors are shares of a case's words, so that these are far below 1.
  void Covariances(const TFixedMatrix& matrix, const std::string& title) {
    constexpr int kDecimals = 8;
    MatPrint(matrix, lines_, moments_.predictors, moments_.predictors, title, kDecimals);
  }

  void ByFunction(const TFixedMatrix& matrix, const std::string& title) {
    MatPrint(matrix, lines_, NumbersFromOne(functions_.Count()), moments_.predictors, title);
  }

  void Table(const Classification& classification) {
    const int groups = moments_.GroupCount();
    const auto counts = [&](int row) {
      std::string text;
      for (const int count : classification.table[row]) text += Format("%12d", {count});
      return text;
    };
    std::string header(22, ' ');
    for (int g = 1; g <= groups; ++g) header += Format("%12d", {g});
    Add({"", "", "CLASSIFICATION TABLE", "", "     Group   % Correct       Predicted Group Membership", "",
         header + "       TOTAL", ""});
    for (int g = 0; g < groups; ++g) {
      const double percent = 100.0 * classification.table[g][g] / classification.table[g][groups];
      Add({Format("%10d  %9.1f%%", {g + 1, percent}) + counts(g)});
    }
    Add({"", Format("     TOTAL  %9.1f%%", {classification.PercentCorrect()}) + counts(groups)});
  }

  void Cases(const DiscriminantCases& data, const Classification& classification, TProgress& progress) {
    Add({"", "", "CLASSIFICATION OF CASES", "",
         "     Case    Actual  Predicted   Prob.      Second  Prob.     Discrim",
         "    Number   Group     Group     P(G/D)     Group   P(G/D)    Scores", ""});
    const size_t listed = std::min<size_t>(data.cases.size(), kMostCaseLines / functions_.Count());
    TFixedVector scores;
    for (size_t i = 0; i < listed; ++i) {
      ReportCase(progress, i, listed, 80, 100);
      const ClassifiedCase& c = classification.cases[i];
      ApplyLinearFunctions(data.SharesOf(data.cases[i]), moments_, functions_.constants, functions_.raw, scores);
      Add({Field(data.cases[i].number, 7, 0) + Field(c.actual + 1, 10, 0) + Field(c.predicted + 1, 9, 0) +
           (c.predicted == c.actual ? "  " : "**") + Field(c.probability, 10, 3) + Field(c.second + 1, 9, 0) +
           Field(c.second_probability, 10, 3) + Field(scores[0], 11, 3)});
      for (size_t k = 1; k < scores.size(); ++k) Add({Field(scores[k], 63, 3)});
    }
    if (listed < data.cases.size())
      Add({"", Format("The list ends after %d of %d cases: with the scores of %d functions it would take %d lines.",
                      {listed, data.cases.size(), functions_.Count(), data.cases.size() * functions_.Count()})});
  }

  void Coefficients(const ClassificationCoefficients& coefficients) {
    std::string header = "           Variables ", constants = "           <constant>";
    for (int g = 0; g < moments_.GroupCount(); ++g) {
      header += Format("%11d ", {g + 1});
      constants += Format("  %9.3f ", {coefficients.constants[g]});
    }
    Add({"", "", "CLASSIFICATION FUNCTION COEFFICIENTS", "", header, "", constants});
    for (int i = 0; i < moments_.PredictorCount(); ++i) {
      std::string line = RightJustifyName(moments_.predictors[i], 20);
      for (const double weight : coefficients.weights.Row(i)) line += Format("   %9.3f", {weight});
      Add({line});
    }
  }

 private:
  void Add(std::initializer_list<std::string> lines) { lines_.insert(lines_.end(), lines); }

  void Enumeration(const std::string& heading, const std::vector<std::string>& items) {
    constexpr size_t kLineLength = 76;
    if (items.empty()) return;
    Add({"", heading});
    for (size_t i = 0; i < items.size(); ++i) {
      if (lines_.back().size() + items[i].size() > kLineLength) Add({"  "});
      lines_.back() += " " + items[i] + (i + 1 < items.size() ? "," : "");
    }
  }

  const GroupMoments& moments_;
  const DiscriminantFunctions& functions_;
  std::vector<std::string>& lines_;
};

}  // namespace

DiscriminantListing RunDiscriminantAnalysis(const DiscriminantCases& data, const DiscriminantOptions& options,
                                            TProgress& progress) {
  const GroupMoments moments = ComputeMoments(data, options.predictors, progress);
  const DiscriminantFunctions functions = ComputeFunctions(moments);
  const ClassificationCoefficients coefficients = ClassificationFunctions(moments, functions);
  const Classification classification = ClassifyCases(data, moments, coefficients, options.priors, progress);

  DiscriminantListing listing;
  listing.percent_correct = classification.PercentCorrect();
  if (!functions.inverse_converged) listing.notice = kNoConvergenceOfSvd;

  ListingWriter write(moments, functions, listing.lines);
  write.Title();
  write.Remarks(data);
  write.Eigenvalues();
  if (options.univariate_tests) write.UnivariateTests();
  if (options.within_covariance)
    write.Covariances(functions.within_covariance, "POOLED WITHIN GROUP COVARIANCE MATRIX");
  if (options.total_covariance) write.Covariances(functions.total_covariance, "TOTAL COVARIANCE MATRIX");
  if (options.classification_table) write.Table(classification);
  if (options.cases) write.Cases(data, classification, progress);
  if (options.classification_coefficients) write.Coefficients(coefficients);
  if (options.raw_coefficients)
    write.ByFunction(functions.raw, "UNSTANDARDIZED CANONICAL DISCRIMINANT FUNCTION COEFFICIENTS");
  if (options.standardized_coefficients)
    write.ByFunction(functions.standardized, "STANDARDIZED CANONICAL DISCRIMINANT FUNCTION COEFFICIENTS");
  if (options.correlations)
    write.ByFunction(functions.correlations, "CORRELATIONS BETWEEN VARIABLES AND FUNCTIONS");
  return listing;
}

}  // namespace quillbox
