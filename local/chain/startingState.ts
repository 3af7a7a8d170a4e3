import { chainSetups } from './setups';
import { BANK, type LocalToken } from './tokens';

export function setupsOf(chainId: number) {
  return chainSetups.filter(({ chainIds }) => chainIds === 'all' || chainIds.includes(chainId));
}

export function startingTokens(chainId: number): LocalToken[] {
  return setupsOf(chainId).flatMap(({ tokens = [], laidTokens = [] }) => [...tokens, ...laidTokens]);
}

/** Whether a chain begins without transactions of this account and with nothing for it but its starting balance. */
export function beginsBlank(chainId: number, account: string): boolean {
  // Whatever is laid for anybody is sent by the bank, whose tips go to the zero address.
  const touched = setupsOf(chainId).flatMap(({ tokens, holders, laidTokens }) =>
    tokens || holders || laidTokens ? [BANK, '0x0', ...(holders ?? [])] : [],
  );
  return !touched.some((address) => BigInt(address) === BigInt(account));
}
