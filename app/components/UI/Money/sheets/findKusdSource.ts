import { BigNumber } from 'bignumber.js';

/** The chain with the highest kUSD balance; the first of equal ones. */
export function findKusdSource<ChainId extends string>(
  balances: Partial<Record<ChainId, string>> | undefined,
  defaultChainId: ChainId,
): ChainId {
  let best = { chainId: defaultChainId, amount: new BigNumber(0) };
  for (const chainId of Object.keys(balances ?? {}) as ChainId[]) {
    const amount = new BigNumber(balances?.[chainId] ?? 0);
    if (amount.isGreaterThan(best.amount)) best = { chainId, amount };
  }
  return best.chainId;
}
