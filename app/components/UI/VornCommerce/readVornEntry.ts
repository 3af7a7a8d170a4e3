import { parseVornAmount } from '~/util/vorn';

export type Entry = { raw?: bigint; problem?: 'too_many_decimals' | 'too_much' | 'too_little' };

/** The typed amount in smallest units, or what is wrong with it. An empty text gives neither. */
export function readVornEntry(
  text: string,
  decimals: number,
  { most, least }: { most?: bigint; least?: bigint },
): Entry {
  if ((text.split('.')[1]?.length ?? 0) > decimals) return { problem: 'too_many_decimals' };
  const raw = /\d/.test(text) ? parseVornAmount(text, decimals) : 0n;
  if (raw === 0n) return {};
  if (most !== undefined && raw > most) return { raw, problem: 'too_much' };
  return least !== undefined && raw < least ? { raw, problem: 'too_little' } : { raw };
}
