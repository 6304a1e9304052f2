#include "analysis/numeric/probability.h"

#include <cmath>

#include "platform/base/errors.h"
#include "platform/base/numbers.h"

namespace quillbox {
namespace {

// Enough for any table that fits into memory; usual arguments take a few dozen.
constexpr int kMaxTerms = 1000000;
constexpr long double kSmallestExponent = -2800;

long double BetaContinuedFraction(long double a, long double b, long double x) {
  long double am = 1, bm = 1, az = 1;
  const long double qab = a + b, qap = a + 1, qam = a - 1;
  long double bz = 1 - qab * x / qap;
  for (int m = 1; m <= kMaxTerms; ++m) {
    long double d = m * (b - m) * x / ((qam + 2 * m) * (a + 2 * m));
    const long double ap = az + d * am, bp = bz + d * bm;
    d = -(a + m) * (qab + m) * x / ((a + 2 * m) * (qap + 2 * m));
    const long double app = ap + d * az, bpp = bp + d * bz;
    const long double before = az;
    am = ap / bpp;
    bm = bp / bpp;
    az = app / bpp;
    bz = 1;
    if (!(std::fabs(az - before) >= 3e-7L * std::fabs(az))) break;
  }
  return az;
}

// x^a e^-x / gamma(a)
long double GammaFactor(long double a, long double x) {
  const long double e = a * std::log(x) - x - LogGamma(a);
  return e >= kSmallestExponent ? std::exp(e) : 0;
}

}  // namespace

long double Power(long double base, long double exponent) { return std::exp(exponent * std::log(base)); }

long double LogGamma(long double x) {
  if (x == 0) return 0;
  constexpr long double kTerms[] = {76.18009173L,  -86.50532033L,  24.01409822L,
                                    -1.231739516L, 0.00120858003L, -0.00000536382L};
  const long double y = x - 1;
  const long double t = y + 5.5L;
  long double s = 1;
  for (int j = 0; j < 6; ++j) s += kTerms[j] / (y + j + 1);
  return (y + 0.5L) * std::log(t) - t + std::log(2.50662827465L * s);
}

long double IncompleteBeta(long double a, long double b, long double x) {
  const long double bt =
      x == 0 || x == 1
          ? 0
          : std::exp(LogGamma(a + b) - LogGamma(a) - LogGamma(b) + a * std::log(x) + b * std::log(1 - x));
  if (x < (a + 1) / (a + b + 2)) return bt * BetaContinuedFraction(a, b, x) / a;
  return 1 - bt * BetaContinuedFraction(b, a, 1 - x) / b;
}

long double GammaSeries(long double a, long double x) {
  if (x <= 0) return 0;
  long double ap = a, term = 1 / a, sum = term;
  for (int n = 0; n < kMaxTerms && term > sum * 1e-19L; ++n) {
    ap += 1;
    term *= x / ap;
    sum += term;
  }
  return sum * GammaFactor(a, x);
}

long double GammaContinuedFraction(long double a, long double x) {
  long double a0 = 1, a1 = x, b0 = 0, b1 = 1, fac = 1, g = 0;
  for (int n = 1; n <= kMaxTerms; ++n) {
    const long double ana = n - a;
    a0 = (a1 + a0 * ana) * fac;
    b0 = (b1 + b0 * ana) * fac;
    const long double anf = n * fac;
    a1 = x * a0 + anf * a1;
    b1 = x * b0 + anf * b1;
    if (a1 == 0) continue;
    fac = 1 / a1;
    const long double before = g;
    g = b1 * fac;
    if (std::fabs(g - before) <= 1e-18L * std::fabs(g)) break;
  }
  return g * GammaFactor(a, x);
}

double TProbability(double t, double df) {
  const long double p = 0.5L * IncompleteBeta(df / 2.0L, 0.5L, df / (df + static_cast<long double>(t) * t));
  return std::isfinite(p) ? static_cast<double>(p) : 0;
}

double RProbability(int cases, double r) {
  r = std::fabs(r);
  return r < 0.9999 ? TProbability(r * std::sqrt((cases - 2) / (1 - r * r)), cases - 2) : 0;
}

double FProbability(double f, double df1, double df2) {
  if (f <= 0) return 1;
  const long double lower = IncompleteBeta(df1 / 2.0L, df2 / 2.0L, df1 / (df1 + df2 / static_cast<long double>(f)));
  const long double upper = IncompleteBeta(df2 / 2.0L, df1 / 2.0L, df2 / (df2 + df1 * static_cast<long double>(f)));
  return static_cast<double>((1 - lower + upper) / 2);
}

double ChiSquareProbability(double df, double chi2) {
  const long double a = df / 2.0L, x = chi2 / 2.0L;
  if (x <= 0) return 1;
  const long double p = x < a + 1 ? 1 - GammaSeries(a, x) : GammaContinuedFraction(a, x);
  if (!std::isfinite(p)) throw EMathError(FloatToStr(df) + " " + FloatToStr(chi2));
  return static_cast<double>(p);
}

double NormalTailProbability(double z) {
  const long double a = std::fabs(z);
  if (a > 100) return 0;
  const long double t = 1 / (1 + 0.2316419L * a);
  return static_cast<double>(
      t * std::exp(-a * a / 2) * 0.398942280444L *
      (0.31938153L - t * (0.356563782L - t * (1.781477937L - t * (1.821255978L - t * 1.330274429L)))));
}

}  // namespace quillbox
