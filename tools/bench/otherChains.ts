import type { Measure } from './measure';
import { compareSecondUnlocks } from './sync';

/** In which the accounts of all chains are made, and their balances read. */
const VISIT_MS = 15_000;

/** The way from the password to a remembered home, with accounts on other chains beside the same wallet without them. */
export async function measureOtherChains(): Promise<Measure[]> {
  const compared = await compareSecondUnlocks(({ files }) => ({
    on: { files, visit: (page) => page.waitForTimeout(VISIT_MS) },
    // Left at once: the accounts are made only after the home has been drawn.
    off: { files, visit: async () => undefined },
  }));
  return [{ name: 'unlock to a remembered home, with accounts on other chains', unit: 'ms', ...compared, aim: 1.2 }];
}
