import type { Measure } from './measure';
import { compareSecondUnlocks } from './sync';

/** Long enough to create the accounts on all chains and read their balances. */
const VISIT_MS = 15_000;

/** Compares the time from the password to a stored home with and without accounts on other chains. */
export async function measureOtherChains(): Promise<Measure[]> {
  const compared = await compareSecondUnlocks(({ files }) => ({
    on: { files, visit: (page) => page.waitForTimeout(VISIT_MS) },
    // This visit ends at once, before the accounts are created.
    off: { files, visit: async () => undefined },
  }));
  return [{ name: 'unlock to a remembered home, with accounts on other chains', unit: 'ms', ...compared, aim: 1.2 }];
}
