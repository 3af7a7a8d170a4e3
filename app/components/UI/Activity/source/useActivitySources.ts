import {
  type ActivityItem,
  ActivityReader,
  type ActivitySources,
  getLocalGroup,
  type LocalTransactionGroup,
  TransactionGroupIndex,
} from '@nembra/activity-formatting';
import { buildEvmCaip19AssetId } from '@nembra/primitives';
import type { TransactionMeta } from '@nembra/transaction-controller';
import { useMemo, useRef } from 'react';
import { shallowEqual, useSelector } from 'react-redux';
import { createSelector } from 'reselect';
import { KUSD_TOKEN } from '~/constants/kusd';
import { selectSelectedAccountGroupEvmInternalAccount } from '~/selectors/accountTreeController';
import { selectAssetsInfo } from '~/selectors/assets/assetsState';
import { selectVouchedAssetIds } from '~/selectors/assets/vouchedAssets';
import { selectBridgeHistory, selectBridgeHistoryForAccount } from '~/selectors/bridge';
import { getGasFeesSponsoredNetworkEnabled } from '~/selectors/featureFlagController/gasFeesSponsored';
import { selectEvmNetworkConfigurationsByChainId } from '~/selectors/networkController';
import { selectTransactions } from '~/selectors/transactionController';
import type { RootState } from '~/store/types';
import { isHardwareAccount } from '~/util/address';
import { isKusdToken } from '~/util/assets';
import { openTable } from '~/util/tables';
import type { ActivitySource } from '../tables';
import { selectCreateFindBalance } from './findBalance';
import { useAccountHistory } from './useAccountHistory';
import { useMoxelTransactions } from './useMoxelTransactions';

// Shared by all screens, so that each new record is grouped only once.
const localGroups = new TransactionGroupIndex();

const table = openTable('activity', 'sources', {
  wallet: () => useWalletRecords,
  accountsService: () => useAccountHistory,
  moxels: () => useMoxelTransactions,
});

/** The most serious gap first. */
const GAPS = ['unreachable', 'switched_off', 'incomplete'] as const;

const placesElsewhere = openTable('activity', 'placesElsewhere');

const selectAddress = (state: RootState) => selectSelectedAccountGroupEvmInternalAccount(state)?.address;

const selectCreateReader = createSelector(
  [
    selectEvmNetworkConfigurationsByChainId,
    selectAssetsInfo,
    selectVouchedAssetIds,
    selectCreateFindBalance,
    getGasFeesSponsoredNetworkEnabled,
  ],
  (networks, assetsInfo, vouchedAssetIds, createFindBalance, isFeeSponsored) => (address: string) =>
    new ActivityReader({
      address,
      isFeeSponsored,
      isHardwareWalletAccount: address !== '' && isHardwareAccount(address),
      getNativeAssetSymbol: (chainId) => networks[chainId]?.nativeCurrency,
      getTokenMetadata: (chainId, token) =>
        assetsInfo[buildEvmCaip19AssetId(token, chainId)] ?? (isKusdToken(token) ? KUSD_TOKEN : undefined),
      isVouchedFor: (chainId, token) => vouchedAssetIds.has(buildEvmCaip19AssetId(token, chainId)),
      findBalance: createFindBalance(address),
    }),
);
// Kept for each account, because a reader returns the same item while its records are unchanged.
const selectReaderOf = createSelector(
  [selectCreateReader, (_state: RootState, address: string) => address],
  (createReader, address) => createReader(address),
);
const selectReader = (state: RootState) => selectReaderOf(state, selectAddress(state) ?? '');

/**
 * Finds a transaction of any of the wallet's accounts in the local records, from its sender's view. No request is sent.
 */
export function findOwnItem(state: RootState, transactionId: string): ActivityItem | undefined {
  const transactions = selectTransactions(state);
  const sender = transactions.find(({ id }) => id === transactionId)?.txParams.from;
  if (!sender) return undefined;
  const sources = { local: localGroups.update(transactions), api: [], trades: selectBridgeHistory(state) };
  return selectReaderOf(state, sender).find(sources, transactionId);
}

/** Finds the wallet's own records of an item. The order of a sale is listed instead of its payment, and has its hash. */
export function findLocalGroup(
  item: ActivityItem,
  transactions: readonly TransactionMeta[],
): LocalTransactionGroup | undefined {
  return getLocalGroup(item) ?? (item.hash ? localGroups.update(transactions).find(item.hash) : undefined);
}

/**
 * All sources of the selected account's activity, with their combined loading state and gaps. `isOfTokens` must not
 * change while the component is mounted, because each source is a hook.
 */
export function useActivitySources({
  isOfTokens,
  chainId,
  matches = () => true,
}: {
  isOfTokens: boolean;
  /** Set if `matches` accepts only items of one chain, so that no other chain is searched. */
  chainId?: string;
  matches?: (item: ActivityItem) => boolean;
}) {
  const address = useSelector(selectAddress);
  const reader = useSelector(selectReader);
  const lines = isOfTokens ? table.lines() : [...table.lines(), ...placesElsewhere.lines()];
  const all = lines.map(([, readSource]): ActivitySource => {
    const source = readSource(address, chainId);
    const { example } = source.older ?? {};
    return example && !matches(example) ? { ...source, older: undefined } : source;
  });
  const older = all.flatMap((source) => source.older ?? []);
  const idle = older.filter(({ isLoading }) => !isLoading);
  const ready = idle.filter(({ hasFailed }) => !hasFailed);
  const gaps = all.map(({ gap }) => gap);

  // The index object never changes, so the list of transactions is used to detect changes.
  const transactions = useSelector(selectTransactions);
  const lists = all.flatMap(({ items, records, older }) => [
    items,
    records?.api,
    older !== undefined,
    older?.completeSince,
  ]);
  const trades = useSelector(selectBridgeHistoryForAccount);
  const sources = useKeptWhile([transactions, trades, ...lists], () => ({ ...toReadable(all), trades }));

  return {
    address,
    reader,
    sources,
    /** A new object whenever a source has loaded something, and whenever a request for older items starts or ends. */
    progress: useKeptWhile([...lists, ...all.map((source) => source.older?.isLoading)], () => ({})),
    isLoading: all.some(({ isLoading }) => isLoading),
    gap: GAPS.find((gap) => gaps.includes(gap)),
    hasOlder: older.length > 0,
    isLoadingOlder: older.some(({ isLoading }) => isLoading),
    /** Whether a source can be asked for older items: it is not loading any, and its last request has not failed. */
    isOlderReady: ready.length > 0,
    loadOlder() {
      for (const { load } of ready) load();
    },
    /** Like `loadOlder`, but also repeats failed requests. */
    retryOlder() {
      for (const { load } of idle) load();
    },
    refresh: () => Promise.allSettled(all.map(async ({ refresh }) => refresh?.())),
  };
}

function useWalletRecords(): ActivitySource {
  const transactions = useSelector(selectTransactions);
  return useMemo(() => ({ records: { local: localGroups.update(transactions) } }), [transactions]);
}

function toReadable(all: ActivitySource[]): ActivitySources {
  const service = all.find(({ records }) => records?.api);
  return {
    local: all.find(({ records }) => records?.local)?.records?.local ?? new TransactionGroupIndex(),
    api: service?.records?.api ?? [],
    hasOlder: service?.older !== undefined,
    others: all.flatMap(({ items, older }) =>
      items ? [{ items, hasOlder: older !== undefined && !older.example, completeSince: older?.completeSince }] : [],
    ),
  };
}

/** Like `useMemo`, but for a variable list of inputs. */
function useKeptWhile<Value>(inputs: unknown[], make: () => Value): Value {
  const kept = useRef<{ inputs: unknown[]; value: Value }>(undefined);
  if (!kept.current || !shallowEqual(kept.current.inputs, inputs)) kept.current = { inputs, value: make() };
  return kept.current.value;
}
