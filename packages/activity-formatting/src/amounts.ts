import { fromTokenMinimalUnit } from '@nembra/primitives';
import type { Formatters } from './createFormatters';
import type { ActivityDirection, ActivityTokenAmount } from './types';
import { readWholeNumber } from './values';

/** The amount in whole units; undefined if the decimals are unknown. */
export function getHumanReadableTokenAmount(
  token: Pick<ActivityTokenAmount, 'amount' | 'decimals'> | undefined,
): string | undefined {
  const amount = readWholeNumber(token?.amount);
  return amount === undefined || token?.decimals === undefined
    ? undefined
    : fromTokenMinimalUnit(amount, token.decimals);
}

/**
 * Adds amounts of one asset, which may be counted in different units: a trade uses the asset's own, a Moxel's history
 * smaller ones. Undefined if the unit of one of them is unknown.
 */
export function addTokenAmounts(
  parts: readonly Pick<ActivityTokenAmount, 'amount' | 'decimals'>[],
): { amount: string; decimals: number } | undefined {
  const known = parts.flatMap(({ amount, decimals }) => {
    const units = readWholeNumber(amount);
    return units === undefined || decimals === undefined ? [] : [{ units, decimals }];
  });
  if (known.length < parts.length) return undefined;
  const decimals = Math.max(0, ...known.map((part) => part.decimals));
  const total = known.reduce((sum, part) => sum + part.units * 10n ** BigInt(decimals - part.decimals), 0n);
  return { amount: `${total}`, decimals };
}

export function formatTokenDisplayAmount(
  formatters: Pick<Formatters, 'formatTokenAmount'>,
  amount: string,
  symbol?: string,
): string {
  if (Number.isFinite(Number(amount))) return formatters.formatTokenAmount(amount || 0, symbol ?? '').trimEnd();
  return symbol ? `${amount} ${symbol}` : amount;
}

export function getDisplaySignPrefix(direction: ActivityDirection, { showPlus }: { showPlus: boolean }): string {
  if (direction === 'out') return '-';
  return showPlus ? '+' : '';
}

export function applyDisplaySign(text: string, prefix: string): string {
  return `${prefix}${text}`;
}
