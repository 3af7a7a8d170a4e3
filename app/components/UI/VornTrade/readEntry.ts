import type { VornPublicConfig } from '@nembra/vorn-protocol';
import { parseVornAmount } from '~/util/vorn/transactions';

export type Entry = { raw?: bigint; problem?: 'too_many_decimals' | 'too_much' };

/** The typed amount in the token's smallest unit, or what is wrong with it. Nothing typed is no amount, and no fault. */
export function readEntry(text: string, decimals: number, balance: bigint | undefined): Entry {
  if ((text.split('.')[1]?.length ?? 0) > decimals) return { problem: 'too_many_decimals' };
  const raw = text === '' || text === '.' ? 0n : parseVornAmount(text, decimals);
  if (raw === 0n) return {};
  return balance !== undefined && raw > balance ? { raw, problem: 'too_much' } : { raw };
}

/** At the list price, before any fee. */
export function getListedVorn(paymentRaw: bigint, { vornPriceUsdt, vornDecimals, usdtDecimals }: VornPublicConfig) {
  if (!vornPriceUsdt) return undefined;
  const price = parseVornAmount(vornPriceUsdt, usdtDecimals);
  return price > 0n ? (paymentRaw * 10n ** BigInt(vornDecimals)) / price : undefined;
}
