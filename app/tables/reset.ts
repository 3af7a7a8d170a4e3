import { type Hubs, OWN } from '~/util/tables';
import { clearVornSessions } from '~/util/vorn/session-storage';

export const RESET_TABLES: Hubs['reset'] = {
  steps: {
    vaultBackups: OWN,
    damagedFiles: OWN,
    providerTokens: OWN,
    vault: OWN,
    socialLogin: OWN,
    engine: OWN,
    accountTree: OWN,
    lock: OWN,
  },
  providerTokens: {
    vorn: () => clearVornSessions,
  },
};
