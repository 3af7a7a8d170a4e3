import { BigNumber } from 'bignumber.js';

/** The nearest of 1, 2, 2.5, 5 and 10 times a power of ten. */
export function snapToNiceFiatAmount(amount: number, _currency: string): number {
  if (!(amount > 0)) return 0;
  const power = new BigNumber(10).pow(Math.floor(Math.log10(amount)));
  const nice = [1, 2, 2.5, 5, 10].map((step) => power.times(step).toNumber());
  return nice.reduce((best, one) => (Math.abs(one - amount) < Math.abs(best - amount) ? one : best));
}
