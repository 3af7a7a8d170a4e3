export const PROJECTION_YEARS = 1;

/** In the unit of the balance. `apy` is a fraction: 0.05 for five percent. */
export const calculateProjectedEarnings = (balance: number, apy: number, years: number = PROJECTION_YEARS): number =>
  balance * ((1 + apy) ** years - 1);
