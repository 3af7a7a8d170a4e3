import type { VornPublicConfig } from '@nembra/vorn-protocol';
import { parseVornAmount } from '~/util/vorn/transactions';

/** VORN for a payment at the list price, before fees. The price may have more decimals than USDT. */
export function getListedVorn(
  paymentRaw: bigint,
  {
    vornPriceUsdt,
    vornDecimals,
    usdtDecimals,
  }: Pick<VornPublicConfig, 'vornPriceUsdt' | 'vornDecimals' | 'usdtDecimals'>,
): bigint | undefined {
  if (!vornPriceUsdt) return undefined;
  const priceDecimals = vornPriceUsdt.split('.')[1]?.length ?? 0;
  const price = parseVornAmount(vornPriceUsdt, priceDecimals) * 10n ** BigInt(usdtDecimals);
  return price > 0n ? (paymentRaw * 10n ** BigInt(vornDecimals + priceDecimals)) / price : undefined;
}
