#pragma once

namespace quillbox {

// Upper-tail probabilities and what they are made of.
long double Power(long double base, long double exponent);                // of a positive base
long double LogGamma(long double x);                                      // ln of the gamma function; 0 for 0
long double IncompleteBeta(long double a, long double b, long double x);  // I_x(a, b), 0 <= x <= 1
long double GammaSeries(long double a, long double x);                    // P(a, x); for x < a + 1
long double GammaContinuedFraction(long double a, long double x);         // Q(a, x); for x >= a + 1

double TProbability(double t, double df);  // one tail; 0 when it cannot be computed
double RProbability(int cases, double r);  // of a correlation, one tail
double FProbability(double f, double df1, double df2);
double ChiSquareProbability(double df, double chi2);
double NormalTailProbability(double z);  // beyond |z|, one tail

}  // namespace quillbox
