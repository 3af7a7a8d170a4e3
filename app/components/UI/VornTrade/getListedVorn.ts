import type { VornPublicConfig } from '@nembra/vorn-protocol';
import { parseVornAmount } from '~/util/vorn/transactions';

/** At the list price, before any fee. */
export function getListedVorn(paymentRaw: bigint, { vornPriceUsdt, vornDecimals, usdtDecimals }: VornPublicConfig) {
  if (!vornPriceUsdt) return undefined;
  const price = parseVornAmount(vornPriceUsdt, usdtDecimals);
  return price > 0n ? (paymentRaw * 10n ** BigInt(vornDecimals)) / price : undefined;
}
