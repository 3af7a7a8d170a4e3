import type { Hex } from 'viem';
import type { Surroundings } from '../backend';

/** Nothing while it is not mined. */
export function readReceipt(world: Surroundings, { chainId, txHash }: { chainId: number; txHash: Hex }) {
  return world
    .chain(chainId)
    .getTransactionReceipt({ hash: txHash })
    .catch(() => undefined);
}
