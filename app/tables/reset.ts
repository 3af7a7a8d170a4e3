import { forgetFavoriteCollectibles } from '~/actions/collectibles';
import { forgetBrowserData } from '~/core/Browser';
import { EngineHolder } from '~/core/Engine/holder';
import { resetProviderToken } from '~/core/ProviderTokenVault';
import { forgetRampRecords } from '~/core/Ramps';
import { reactQueryService } from '~/core/ReactQueryService';
import { RemoteConnections } from '~/core/RemoteConnections';
import { ReduxService } from '~/core/redux/ReduxService';
import { cancelBulkLink, resetRewardsState } from '~/reducers/rewards';
import { releaseTradeGuard } from '~/util/swaps';
import { type Hubs, OWN } from '~/util/tables';
import { clearVornRecords } from '~/util/vorn/clearVornRecords';
import { clearVornSessions } from '~/util/vorn/session-storage';

export const RESET_TABLES: Hubs['reset'] = {
  steps: {
    // Changes of the accounts during the reset must not start any work for the card.
    cardPause: () => () => EngineHolder.context.CardController.setResetInProgress(true),
    // Stop linking accounts to the old wallet's subscription.
    rewardsPause: () => () => void ReduxService.store.dispatch(cancelBulkLink()),
    vaultBackups: OWN,
    damagedFiles: OWN,
    // This must run before the vault is removed, to discard the data of a running sync first.
    qrSync: () => () => EngineHolder.context.QrSyncController.notifyPeerAndEndSession('sync-cancel'),
    vault: OWN,
    remoteConnections: () => () => RemoteConnections.reset(),
    socialLogin: OWN,
    providerTokens: OWN,
    engine: OWN,
    trade: () => async () => releaseTradeGuard(),
    rewards: () => () => void ReduxService.store.dispatch(resetRewardsState()),
    // Data that was loaded for one wallet must not be shown to the next.
    serverData: () => async () => reactQueryService.queryClient.clear(),
    accountTree: OWN,
    browser: () => forgetBrowserData,
    collectibles: () => () => void ReduxService.store.dispatch(forgetFavoriteCollectibles()),
    ramps: () => forgetRampRecords,
    vornRecords: () => clearVornRecords,
    fastStorages: OWN,
    sharedFile: OWN,
    lock: OWN,
    cardResume: () => () => EngineHolder.context.CardController.setResetInProgress(false),
  },
  providerTokens: {
    vorn: () => clearVornSessions,
    ramps: () => resetProviderToken,
  },
};
