import { wait } from '@nembra/controller-host';
import type { Node, Receipt } from './node';

/** The number of checks, one per second. Blocks come every three seconds, and a busy network delays transactions. */
const MOST_LOOKS = 24;

export async function waitForReceipt(node: Node, id: string): Promise<Receipt | undefined> {
  for (let looks = 0; looks < MOST_LOOKS; looks += 1) {
    await wait(1_000);
    const receipt = await node.fetchReceipt(id).catch(() => undefined);
    if (receipt) return receipt;
  }
  return undefined;
}
