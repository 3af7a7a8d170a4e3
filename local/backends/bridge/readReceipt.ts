import type { Hex } from 'viem';
import type { Surroundings } from '../backend';

/** Undefined until the transaction is mined. */
export function readReceipt(world: Surroundings, { chainId, txHash }: { chainId: number; txHash: Hex }) {
  return world
    .chain(chainId)
    .getTransactionReceipt({ hash: txHash })
    .catch(() => undefined);
}
