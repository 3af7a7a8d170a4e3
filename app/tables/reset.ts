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
import { clearVornSessions } from '~/util/vorn/session-storage';

export const RESET_TABLES: Hubs['reset'] = {
  steps: {
    // What happens to the accounts meanwhile starts nothing for the card.
    cardPause: () => () => EngineHolder.context.CardController.setResetInProgress(true),
    // No further account is linked to the old wallet's subscription.
    rewardsPause: () => () => void ReduxService.store.dispatch(cancelBulkLink()),
    vaultBackups: OWN,
    damagedFiles: OWN,
    // Before the vault: what a sync under way has received is gone first.
    qrSync: () => () => EngineHolder.context.QrSyncController.notifyPeerAndEndSession('sync-cancel'),
    vault: OWN,
    remoteConnections: () => () => RemoteConnections.reset(),
    socialLogin: OWN,
    providerTokens: OWN,
    engine: OWN,
    trade: () => async () => releaseTradeGuard(),
    rewards: () => () => void ReduxService.store.dispatch(resetRewardsState()),
    // What was fetched for one wallet is not shown to the next.
    serverData: () => async () => reactQueryService.queryClient.clear(),
    accountTree: OWN,
    browser: () => forgetBrowserData,
    collectibles: () => () => void ReduxService.store.dispatch(forgetFavoriteCollectibles()),
    ramps: () => forgetRampRecords,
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
