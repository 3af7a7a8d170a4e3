import { controlWorld } from 'local-world';
import type { Measure } from './measure';
import { compareSecondUnlocks } from './sync';

/** Long enough to create the money account and read its balance. */
const VISIT_MS = 12_000;

/** Compares the time from the password to a stored home with and without the money account. */
export async function measureMoney(): Promise<Measure[]> {
  const compared = await compareSecondUnlocks(({ worldUrl, files }) => {
    const control = controlWorld(worldUrl);
    const kind = (enabled: boolean) => ({
      files,
      prepare: () =>
        control.run('flags', 'override', {
          flag: 'moneyEnableMoneyAccount',
          value: { enabled, minimumVersion: '0.0.0' },
        }),
      visit: (page: { waitForTimeout(ms: number): Promise<void> }) => page.waitForTimeout(VISIT_MS),
    });
    return { on: kind(true), off: kind(false) };
  });
  return [{ name: 'unlock with the money account on', unit: 'ms', ...compared, aim: 1.1 }];
}
