import {
  type ActivityItem,
  ActivityReader,
  type ActivitySources,
  TransactionGroupIndex,
} from '@nembra/activity-formatting';
import type { PerpsDepositBridge } from '@nembra/perps-controller';
import { buildEvmCaip19AssetId, isSameHex } from '@nembra/primitives';
import { useMemo, useRef } from 'react';
import { shallowEqual, useSelector } from 'react-redux';
import { createSelector } from 'reselect';
import { KUSD_TOKEN } from '~/constants/kusd';
import { createMobileClientConfig } from '~/core/Perps';
import { selectSelectedAccountGroupEvmInternalAccount } from '~/selectors/accountTreeController';
import { selectAssetsInfo } from '~/selectors/assets/assetsState';
import { selectVouchedAssetIds } from '~/selectors/assets/vouchedAssets';
import { selectBridgeHistoryForAccount } from '~/selectors/bridge';
import { selectEvmNetworkConfigurationsByChainId } from '~/selectors/networkController';
import { selectTransactions } from '~/selectors/transactionController';
import type { RootState } from '~/store/types';
import { isHardwareAccount } from '~/util/address';
import { isKusdToken } from '~/util/assets';
import { openTable } from '~/util/tables';
import type { ActivitySource } from '../tables';
import { useAccountHistory } from './useAccountHistory';
import { useMoxelTransactions } from './useMoxelTransactions';

// One for all screens: each new record is grouped once.
const localGroups = new TransactionGroupIndex();

const table = openTable('activity', 'sources', {
  wallet: () => useWalletRecords,
  accountsService: () => useAccountHistory,
  moxels: () => useMoxelTransactions,
});

/** The worst first. */
const GAPS = ['unreachable', 'switched_off', 'incomplete'] as const;

const placesElsewhere = openTable('activity', 'placesElsewhere');

let perpsBridge: PerpsDepositBridge | undefined;

/** Where the exchange for perpetuals takes dollars in, and pays them out. */
function isPerpsBridge(chainId: string, address: string, token: string): boolean {
  perpsBridge ??= createMobileClientConfig().hyperliquid.bridges?.mainnet;
  const bridge = perpsBridge;
  return (
    bridge?.chainId === chainId && isSameHex(bridge.contractAddress, address) && isSameHex(bridge.tokenAddress, token)
  );
}

const selectAddress = (state: RootState) => selectSelectedAccountGroupEvmInternalAccount(state)?.address;

const selectCreateReader = createSelector(
  [selectEvmNetworkConfigurationsByChainId, selectAssetsInfo, selectVouchedAssetIds],
  (networks, assetsInfo, vouchedAssetIds) => (address: string) =>
    new ActivityReader({
      address,
      isHardwareWalletAccount: address !== '' && isHardwareAccount(address),
      getNativeAssetSymbol: (chainId) => networks[chainId]?.nativeCurrency,
      getTokenMetadata: (chainId, token) =>
        assetsInfo[buildEvmCaip19AssetId(token, chainId)] ?? (isKusdToken(token) ? KUSD_TOKEN : undefined),
      isVouchedFor: (chainId, token) => vouchedAssetIds.has(buildEvmCaip19AssetId(token, chainId)),
      isPerpsBridge,
    }),
);
const selectReader = createSelector([selectAddress, selectCreateReader], (address = '', createReader) =>
  createReader(address),
);

/** Finds a transaction of any account in the wallet's own records, as its sender sees it. No service is asked. */
export function findOwnItem(state: RootState, transactionId: string): ActivityItem | undefined {
  const transactions = selectTransactions(state);
  const sender = transactions.find(({ id }) => id === transactionId)?.txParams.from;
  if (!sender) return undefined;
  return selectCreateReader(state)(sender).find({ local: localGroups.update(transactions), api: [] }, transactionId);
}

/**
 * Everything that the selected account's activity is made of, and how its sources fare taken together. Whoever shows only
 * what the wallet's tokens have done stays with that for as long as it is drawn.
 */
export function useActivitySources({
  isOfTokens,
  matches = () => true,
}: {
  isOfTokens: boolean;
  matches?: (item: ActivityItem) => boolean;
}) {
  const address = useSelector(selectAddress);
  const reader = useSelector(selectReader);
  const lines = isOfTokens ? table.lines() : [...table.lines(), ...placesElsewhere.lines()];
  const all = lines.map(([, readSource]): ActivitySource => {
    const source = readSource(address);
    const { example } = source.older ?? {};
    return example && !matches(example) ? { ...source, older: undefined } : source;
  });
  const older = all.flatMap((source) => source.older ?? []);
  const gaps = all.map(({ gap }) => gap);

  // The index is always the same object, so the transactions tell when it has changed.
  const transactions = useSelector(selectTransactions);
  const lists = all.flatMap(({ items, records, older }) => [items, records?.api, older !== undefined]);
  const trades = useSelector(selectBridgeHistoryForAccount);
  const sources = useKeptWhile([transactions, trades, ...lists], () => ({ ...toReadable(all), trades }));

  return {
    address,
    reader,
    sources,
    /** Another object whenever a source has brought something. */
    pages: useKeptWhile(lists, () => ({})),
    isLoading: all.some(({ isLoading }) => isLoading),
    gap: GAPS.find((gap) => gaps.includes(gap)),
    hasOlder: older.length > 0,
    isLoadingOlder: older.some(({ isLoading }) => isLoading),
    hasOlderFailed: older.some(({ hasFailed }) => hasFailed),
    loadOlder() {
      for (const { load } of older) load();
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
      items ? [{ items, hasOlder: older !== undefined && !older.example }] : [],
    ),
  };
}

/** `useMemo` for inputs that are not written out. */
function useKeptWhile<Value>(inputs: unknown[], make: () => Value): Value {
  const kept = useRef<{ inputs: unknown[]; value: Value }>(undefined);
  if (!kept.current || !shallowEqual(kept.current.inputs, inputs)) kept.current = { inputs, value: make() };
  return kept.current.value;
}
