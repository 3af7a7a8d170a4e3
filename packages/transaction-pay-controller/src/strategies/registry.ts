/*
 * Turns strategy names into strategies through the factories in the table, and asks strategies
 * whether they take a request or a quote. The lookup of a list rests on the single lookup throwing
 * for a name it cannot resolve.
 */
import { isTransactionPayStrategy, type TransactionPayStrategy } from '../constants';
import type { PayStrategy, PayStrategyQuotesRequest } from '../types';
import { STRATEGIES } from './table';

export function getStrategyByName(name: string): PayStrategy {
  const create = isTransactionPayStrategy(name) ? STRATEGIES[name] : undefined;
  if (!create) throw new Error(`Unknown strategy: ${name}`);
  return create();
}

/** Skips and reports unknown names. */
export function getStrategiesByName(
  names: readonly string[],
  onUnknown?: (name: string) => void,
): { name: TransactionPayStrategy; strategy: PayStrategy }[] {
  return names.flatMap((name) => {
    try {
      return { name: name as TransactionPayStrategy, strategy: getStrategyByName(name) };
    } catch {
      onUnknown?.(name);
      return [];
    }
  });
}

export function checkStrategySupport(strategy: PayStrategy, request: PayStrategyQuotesRequest): boolean {
  // A strategy without this method counts as supporting the request; an explicit false stays
  // false, as ?? replaces only null and undefined.
  return strategy.supports?.(request) ?? true;
}

export function checkStrategyQuoteSupport(strategy: PayStrategy, request: PayStrategyQuotesRequest): boolean {
  return strategy.checkQuoteSupport?.(request) ?? true;
}
