import { HYPERCORE_USDC_DECIMALS, USDC_DECIMALS } from '../constants';

/** Converts USDC amounts of other chains into the smaller units of HyperCore. */
export const toHypercoreUsdc = (amount: string): string =>
  (BigInt(amount) * 10n ** BigInt(HYPERCORE_USDC_DECIMALS - USDC_DECIMALS)).toString();
