import type { VornPublicConfig } from '@nembra/vorn-protocol';
import { formatVornRawAmount, parseVornAmount } from '~/util/vorn';

/** Dollar value of a raw VORN amount, at the list price. */
export function getVornWorth(vornRaw: bigint, { vornPriceUsdt, vornDecimals }: VornPublicConfig): string | undefined {
  if (!vornPriceUsdt) return undefined;
  const priceDecimals = vornPriceUsdt.split('.')[1]?.length ?? 0;
  const price = parseVornAmount(vornPriceUsdt, priceDecimals);
  return formatVornRawAmount(vornRaw * price, vornDecimals + priceDecimals);
}
