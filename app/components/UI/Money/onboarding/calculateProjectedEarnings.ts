export const PROJECTION_YEARS = 1;

/** Result in the unit of `balance`. `apy` is a fraction: 0.05 means five percent. */
export const calculateProjectedEarnings = (balance: number, apy: number, years: number = PROJECTION_YEARS): number =>
  balance * ((1 + apy) ** years - 1);
