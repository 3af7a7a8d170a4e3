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
