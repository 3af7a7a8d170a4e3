import type { AssetsWatchlist } from '@nembra/authenticated-user-storage';
import { ToastSeverity, toast } from '@nembra/design-system';
import { type QueryClient, useMutation } from '@tanstack/react-query';
import { strings } from '~/locales/i18n';
import { changeWatchlist } from './ledger';
import { includesAsset, type WatchlistOperation } from './operations';
import { tokenWatchlistQueryKeys } from './storage';

export type WatchlistMutationConfig<Input> = {
  toOp(input: Input): WatchlistOperation;
  invalidateOnSettled: { blob: boolean; hydrated: boolean };
  shouldInvalidateHydrated?(client: QueryClient, input: Input): boolean;
};

/**
 * Changes the visible list at once, and stores it soon after. If that fails, the change is undone and the user sees an
 * error.
 */
export function useWatchlistMutation<Input>({
  toOp,
  invalidateOnSettled,
  shouldInvalidateHydrated = () => true,
}: WatchlistMutationConfig<Input>) {
  return useMutation({
    mutationFn: (input: Input) => changeWatchlist(toOp(input)),
    onError: () => toast({ title: strings('watchlist.failed'), severity: ToastSeverity.Danger }),
    async onSettled(_data, _error, input, _result, { client }) {
      const { blob, hydrated } = invalidateOnSettled;
      if (blob) await client.invalidateQueries({ queryKey: tokenWatchlistQueryKeys.blob });
      if (hydrated && shouldInvalidateHydrated(client, input)) {
        await client.invalidateQueries({ queryKey: tokenWatchlistQueryKeys.hydrated });
      }
    },
    // Fail while offline, instead of waiting for the network.
    networkMode: 'always',
    retry: false,
  });
}

type AssetIds = string | readonly string[];
const toList = (assetIds: AssetIds): readonly string[] => (typeof assetIds === 'string' ? [assetIds] : assetIds);

export function useTokenWatchlistAddItemMutation() {
  return useWatchlistMutation<AssetIds>({
    toOp: (assetIds) => ({ type: 'add', assetIds: toList(assetIds) }),
    invalidateOnSettled: { blob: false, hydrated: true },
    shouldInvalidateHydrated(client, assetIds) {
      const list = client.getQueryData<AssetsWatchlist>(tokenWatchlistQueryKeys.blob);
      return !list || toList(assetIds).some((assetId) => includesAsset(list.assets, assetId));
    },
  });
}

export function useTokenWatchlistRemoveItemMutation() {
  return useWatchlistMutation<string>({
    toOp: (assetId) => ({ type: 'remove', assetIds: [assetId] }),
    invalidateOnSettled: { blob: false, hydrated: false },
  });
}

export function useTokenWatchlistUpdateListMutation() {
  return useWatchlistMutation<readonly string[]>({
    toOp: (assetIds) => ({ type: 'order', assetIds }),
    invalidateOnSettled: { blob: false, hydrated: false },
  });
}
