import { type BalancePush, buildAssetsBalanceUpdateFromPush, PUSH_SOURCE_NAME } from '@nembra/assets-controller';
import {
  type CaipAssetType,
  type CaipChainId,
  entriesOf,
  type InternalAccount,
  isCaipAssetType,
  safeNormalizeAssetId,
} from '@nembra/primitives';
import { ReduxService } from '~/core/redux/ReduxService';
import { selectIsAssetsUnifyStateEnabled } from '~/selectors/featureFlagController/assetsUnifyState';
import type { Engine } from '../Engine';

/** Several pushes often belong to one payment, so they are confirmed together. */
const CONFIRMING_PAUSE_MS = 1000;

/**
 * Shows balances that the back end pushes before the next poll. A push can be out of date, so after each burst the
 * balances of its chain are read once more.
 */
export function applyBalancePushes(engine: Engine): void {
  const { context, controllerMessenger } = engine;
  const doubted = new Map<string, { account: InternalAccount; chainIds: Set<CaipChainId> }>();
  let timer: ReturnType<typeof setTimeout> | undefined;
  engine.onDestroy(() => clearTimeout(timer));

  const readAgain = async () => {
    timer = undefined;
    const reads = [...doubted.values()];
    doubted.clear();
    // The next unlock reads all balances.
    if (!context.KeyringController.isUnlocked()) return;
    for (const { account, chainIds } of reads) {
      // If this fails, the next poll reads the balances.
      await context.AssetsController.getAssets([account], { chainIds: [...chainIds], forceUpdate: true }).catch(
        () => undefined,
      );
    }
  };

  controllerMessenger.subscribe('AccountActivityService:balanceUpdated', async (push) => {
    try {
      if (!push.address || !selectIsAssetsUnifyStateEnabled(ReduxService.store.getState())) return;
      const account = context.AccountsController.getAccountByAddress(push.address);
      if (!account) return;
      if (push.chain) {
        const { chainIds } = doubted.get(account.id) ?? { chainIds: new Set() };
        doubted.set(account.id, { account, chainIds: chainIds.add(push.chain) });
        timer ??= setTimeout(readAgain, CONFIRMING_PAUSE_MS);
      }
      const believed = withoutContradictions(withoutUnwanted(push, account.id));
      const update = buildAssetsBalanceUpdateFromPush(believed, account.id);
      if (update) await context.AssetsController.handleAssetsUpdate(update, PUSH_SOURCE_NAME);
    } catch {
      // The next poll brings the same balances.
    }
  });

  controllerMessenger.subscribe('AccountActivityService:statusChanged', ({ status }) => {
    // The first connection opens while the wallet reads all balances anyway. After a reconnect, pushes may have been
    // missed.
    if (status === 'down' || context.BackendWebSocketService.getConnectionInfo().connections < 2) return;
    const accounts = context.AccountTreeController.getAccountsFromSelectedAccountGroup();
    context.AssetsController.getAssets(accounts, { forceUpdate: true }).catch(() => undefined);
  });

  /** Drops updates whose decimals differ from the known ones: they could make a balance a million times too large. */
  function withoutContradictions(push: BalancePush): BalancePush {
    const { assetsInfo } = context.AssetsController.state;
    const decimalsOf = (type: unknown) =>
      isCaipAssetType(type) ? assetsInfo[safeNormalizeAssetId(type)]?.decimals : undefined;
    const updates = push.updates?.filter((update) => {
      const known = decimalsOf(update?.asset?.type);
      return known === undefined || known === update?.asset?.decimals;
    });
    return { ...push, updates };
  }

  /** With token detection off, users list tokens by hand, so updates of other tokens are dropped. */
  function withoutUnwanted(push: BalancePush, accountId: string): BalancePush {
    if (context.PreferencesController.state.useTokenDetection) return push;
    const { assetsBalance, customAssets } = context.AssetsController.state;
    const listed = [...entriesOf(assetsBalance[accountId]).map(([id]) => id), ...(customAssets[accountId] ?? [])];
    const isListed = (type: unknown) =>
      typeof type === 'string' &&
      (type.includes('/slip44:') || listed.some((id: CaipAssetType) => id.toLowerCase() === type.toLowerCase()));
    return { ...push, updates: push.updates?.filter((update) => isListed(update?.asset?.type)) };
  }
}
