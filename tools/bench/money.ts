import { controlWorld } from 'local-world';
import type { Measure } from './measure';
import { compareSecondUnlocks } from './sync';

/** In which the money account is made, and its balance read. */
const VISIT_MS = 12_000;

/** The way from the password to a remembered home, with the money account switched on beside the same wallet without it. */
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
