#pragma once

/// A matrix of floats indexed by these ranges, ends included.
float** matrix(long rowLow, long rowHigh, long columnLow, long columnHigh);
void free_matrix(float** m, long rowLow, long rowHigh, long columnLow, long columnHigh);

/// Natural cubic spline through n points, parametrised by chord length. Rows 0 to n - 1 of points hold x and
/// y. Column s of the coefficients, rows 1 to 4, is the way from point s - 1 (t = 0) to point s (t = 1): c1 +
/// c2 t + c3 t² + c4 t³.
void fitparametricspline(int n, float** points, float** xCoefficients, float** yCoefficients);
