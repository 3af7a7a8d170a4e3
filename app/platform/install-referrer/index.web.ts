import type { InstallReferrer } from './types';

export type { InstallReferrer, ReferringParams } from './types';

// No store has led anybody to a page.
export const installReferrer: InstallReferrer = { getReferringParams: async () => ({}) };
