import { chainSetups } from './setups';
import { BANK, type LocalToken } from './tokens';

export function setupsOf(chainId: number) {
  return chainSetups.filter(({ chainIds }) => chainIds === 'all' || chainIds.includes(chainId));
}

export function startingTokens(chainId: number): LocalToken[] {
  return setupsOf(chainId).flatMap(({ tokens = [], laidTokens = [] }) => [...tokens, ...laidTokens]);
}

/** Whether an account's initial state on a chain is only its starting balance, without transactions or tokens. */
export function beginsBlank(chainId: number, account: string): boolean {
  // The bank sends all setup transactions, and its tips go to the zero address.
  const touched = setupsOf(chainId).flatMap(({ tokens, holders, laidTokens }) =>
    tokens || holders || laidTokens ? [BANK, '0x0', ...(holders ?? [])] : [],
  );
  return !touched.some((address) => BigInt(address) === BigInt(account));
}
