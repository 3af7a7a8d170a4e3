import { forgetBrowserData } from '~/core/Browser';
import { RemoteConnections } from '~/core/RemoteConnections';
import { type Hubs, OWN } from '~/util/tables';
import { clearVornSessions } from '~/util/vorn/session-storage';

export const RESET_TABLES: Hubs['reset'] = {
  steps: {
    vaultBackups: OWN,
    damagedFiles: OWN,
    vault: OWN,
    remoteConnections: () => () => RemoteConnections.reset(),
    socialLogin: OWN,
    providerTokens: OWN,
    engine: OWN,
    accountTree: OWN,
    browser: () => forgetBrowserData,
    fastStorages: OWN,
    sharedFile: OWN,
    lock: OWN,
  },
  providerTokens: {
    vorn: () => clearVornSessions,
  },
};
