/*
 * Turns the store's referrer string into parameters, but gives none once the install is more than
 * a day old.
 */
import { getInstallationTimeAsync, getInstallReferrerAsync } from 'expo-application';
import type { InstallReferrer } from './types';

export type { InstallReferrer, ReferringParams } from './types';

const DAY_MS = 86_400_000;

export const installReferrer: InstallReferrer = {
  async getReferringParams() {
    const installedAt = await getInstallationTimeAsync();
    if (Date.now() - installedAt.getTime() > DAY_MS) return {};
    // For example, `a=1&b=2` becomes `{ a: '1', b: '2' }`. If a name is repeated, its last value
    // wins.
    return Object.fromEntries(new URLSearchParams(await getInstallReferrerAsync()));
  },
};
