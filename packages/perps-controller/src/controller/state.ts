import type { StateMetadata } from '@nembra/controller-host';
import type { BalanceNote } from '@nembra/network-controller';
import { isObject } from '@nembra/primitives';
import type { TransactionError } from '@nembra/transaction-controller';
import {
  DEFAULT_PERPS_MODE,
  DEFAULT_PRO_LAYOUT_PREFERENCES,
  MARKET_SORTING_CONFIG,
  type PerpsMode,
  type PerpsProLayoutPreferences,
  type PerpsSortDirection,
} from '../constants/perpsConfig';
import type {
  DecimalText,
  PerpsAccountState,
  PerpsMarketData,
  PerpsNetwork,
  PerpsOrder,
  PerpsPosition,
  PerpsProviderId,
  PerpsWithdrawResult,
} from '../types/records';

/** Stored values: add new ones, never change existing ones. */
export enum InitializationState {
  Uninitialized = 'uninitialized',
  Initialized = 'initialized',
  Failed = 'failed',
}

/** The status of a deposit or withdrawal. "pending" and "bridging" are under way. */
export type PerpsMoneyRequestStatus = 'pending' | 'bridging' | 'completed' | 'failed';

type PerpsMoneyRequest = {
  id: string;
  timestamp: number;
  /** In dollars. */
  amount: DecimalText;
  asset: string;
  accountAddress: string;
  /** Absent in records of older versions, which supported one network. */
  network?: PerpsNetwork;
  status: PerpsMoneyRequestStatus;
  success: boolean;
  txHash?: string;
  /** The exchange's time of the newest ledger entry before the request. Only later entries can belong to it. */
  ledgerTime?: number;
};

export type PerpsWithdrawalRequest = PerpsMoneyRequest & {
  /** The correct time of the request, unlike `timestamp`, which is by the phone's clock. Absent in older records. */
  openedAt?: number;
  /** The withdrawal's id in the exchange's ledger, known once it is signed. */
  withdrawalId?: string;
  /** The balance before the withdrawal. Absent when the chain cannot show whether the money has arrived. */
  note?: BalanceNote;
  /** Transfers since then that belong to other withdrawals. */
  othersArrivals?: string[];
};

export type PerpsDepositRequest = PerpsMoneyRequest & {
  /** The id of the wallet transaction that pays the deposit. */
  transactionId?: string;
  /** The status of the order that the deposit was made for. */
  order?: 'waiting' | 'placed' | 'dropped';
  /** The id of the ledger entry that completed the deposit. */
  ledgerId?: string;
};

export type PerpsDepositResult = {
  success: boolean;
  amount?: DecimalText;
  txHash?: string;
  error?: string;
  /** The error of a deposit's transaction. The money may have left all the same. */
  transactionError?: TransactionError;
  /** Only for a deposit with an order. After "dropped" the money stays in the perps balance. */
  order?: 'placed' | 'dropped';
  /** The order was placed but a part of it failed, such as its stop loss. */
  warning?: string;
  /** Only for a market order that the exchange could not fill completely. */
  filledInPart?: { symbol: string; filled: DecimalText; asked: DecimalText };
};

export type PerpsTradeConfiguration = {
  leverage?: number;
  /** The last contents of the order form. */
  pendingConfig?: Record<string, unknown> & { timestamp: number };
  /** The price step of the order book. */
  orderBookGrouping?: number;
};

export type PerpsMarketFilterPreferences = { optionId: string; direction: PerpsSortDirection };

export type PerpsPaymentToken = { description?: string; address: string; chainId: string; symbol: string };

export type PerpsMarketCacheEntry = {
  data: PerpsMarketData[];
  timestamp: number;
  /** These three are only set when the rows come from the terminal. */
  sourceExpiresAt?: number;
  hip3ConfigVersion?: number;
  dexes?: string[];
};

export type PerpsUserCacheEntry = {
  address: string;
  positions: PerpsPosition[];
  orders: PerpsOrder[];
  accountState: PerpsAccountState | null;
  timestamp: number;
  hip3ConfigVersion?: number;
  dexes?: string[];
};

type ByNetwork<Value> = Record<PerpsNetwork, Value>;

export type PerpsControllerState = {
  activeProvider: PerpsProviderId;
  isTestnet: boolean;
  initializationState: InitializationState;
  initializationError: string | null;
  initializationAttempts: number;
  accountState: PerpsAccountState | null;
  perpsBalances: Record<string, unknown>;
  depositInProgress: boolean;
  lastDepositResult: PerpsDepositResult | null;
  withdrawInProgress: boolean;
  lastDepositTransactionId: string | null;
  lastWithdrawResult: PerpsWithdrawResult | null;
  lastCompletedWithdrawalTimestamp: number | null;
  lastCompletedWithdrawalTxHashes: string[];
  withdrawalRequests: PerpsWithdrawalRequest[];
  withdrawalProgress: { progress: number; lastUpdated: number; activeWithdrawalId: string | null };
  depositRequests: PerpsDepositRequest[];
  lastError: string | null;
  lastUpdateTimestamp: number;
  isEligible: boolean;
  isFirstTimeUser: ByNetwork<boolean>;
  hasPlacedFirstOrder: ByNetwork<boolean>;
  watchlistMarkets: ByNetwork<string[]>;
  recentlyViewedMarkets: ByNetwork<{ symbol: string; viewedAt: number }[]>;
  tradeConfigurations: ByNetwork<Record<string, PerpsTradeConfiguration>>;
  /** Older versions stored a single string. */
  marketFilterPreferences: PerpsMarketFilterPreferences | string;
  proLayoutPreferences: PerpsProLayoutPreferences;
  mode: PerpsMode;
  hip3ConfigVersion: number;
  selectedPaymentToken: PerpsPaymentToken | null;
  cachedMarketDataByProvider: Record<string, PerpsMarketCacheEntry>;
  cachedUserDataByProvider: Record<string, PerpsUserCacheEntry>;
  /** Absent until the user chooses a value. */
  maxSlippageBps?: number;
};

const kept = { persist: true, includeInStateLogs: true, includeInDebugSnapshot: false, usedInUi: true };
const passing = { ...kept, persist: false };
/** Balances and trades must not appear in state logs. */
const keptPrivately = { ...kept, includeInStateLogs: false };
const passingPrivately = { ...passing, includeInStateLogs: false };

export const perpsControllerMetadata: StateMetadata<PerpsControllerState> = {
  activeProvider: kept,
  isTestnet: kept,
  initializationState: passing,
  initializationError: passing,
  initializationAttempts: passing,
  // Belongs to the selected account: the next start may begin with another.
  accountState: passingPrivately,
  perpsBalances: passingPrivately,
  depositInProgress: kept,
  lastDepositResult: keptPrivately,
  withdrawInProgress: kept,
  lastDepositTransactionId: kept,
  lastWithdrawResult: keptPrivately,
  lastCompletedWithdrawalTimestamp: kept,
  lastCompletedWithdrawalTxHashes: keptPrivately,
  withdrawalRequests: keptPrivately,
  withdrawalProgress: kept,
  depositRequests: keptPrivately,
  lastError: passing,
  lastUpdateTimestamp: passing,
  isEligible: passing,
  isFirstTimeUser: kept,
  hasPlacedFirstOrder: kept,
  watchlistMarkets: keptPrivately,
  recentlyViewedMarkets: keptPrivately,
  tradeConfigurations: keptPrivately,
  marketFilterPreferences: kept,
  proLayoutPreferences: kept,
  mode: kept,
  // Counts changes to the market lists since the app's start, which begins with the build's own lists.
  hip3ConfigVersion: passing,
  selectedPaymentToken: kept,
  // Stored in separate files, which are read synchronously.
  cachedMarketDataByProvider: passing,
  cachedUserDataByProvider: passingPrivately,
  maxSlippageBps: kept,
};

export const getDefaultPerpsControllerState = (): PerpsControllerState => ({
  activeProvider: 'hyperliquid',
  isTestnet: false,
  initializationState: InitializationState.Uninitialized,
  initializationError: null,
  initializationAttempts: 0,
  accountState: null,
  perpsBalances: {},
  depositInProgress: false,
  lastDepositResult: null,
  withdrawInProgress: false,
  lastDepositTransactionId: null,
  lastWithdrawResult: null,
  lastCompletedWithdrawalTimestamp: null,
  lastCompletedWithdrawalTxHashes: [],
  withdrawalRequests: [],
  withdrawalProgress: { progress: 0, lastUpdated: 0, activeWithdrawalId: null },
  depositRequests: [],
  lastError: null,
  lastUpdateTimestamp: 0,
  isEligible: false,
  isFirstTimeUser: { testnet: true, mainnet: true },
  hasPlacedFirstOrder: { testnet: false, mainnet: false },
  watchlistMarkets: { testnet: [], mainnet: [] },
  recentlyViewedMarkets: { testnet: [], mainnet: [] },
  tradeConfigurations: { testnet: {}, mainnet: {} },
  marketFilterPreferences: {
    optionId: MARKET_SORTING_CONFIG.DefaultSortOptionId,
    direction: MARKET_SORTING_CONFIG.DefaultDirection,
  },
  proLayoutPreferences: { ...DEFAULT_PRO_LAYOUT_PREFERENCES },
  mode: DEFAULT_PERPS_MODE,
  hip3ConfigVersion: 0,
  selectedPaymentToken: null,
  cachedMarketDataByProvider: {},
  cachedUserDataByProvider: {},
});

/** Merges a stored state into the defaults, also within the maps by network, since older versions had fewer fields. */
export function restorePerpsControllerState(stored: Partial<PerpsControllerState> = {}): PerpsControllerState {
  const defaults = getDefaultPerpsControllerState();
  const restored = Object.entries(stored).map(([field, value]) => {
    const fallback = defaults[field as keyof PerpsControllerState];
    const isRecord = isObject(fallback) && !Array.isArray(fallback);
    // Complete values keep their identity, so that the start writes nothing.
    const isWhole = isRecord && isObject(value) && Object.keys(fallback).every((key) => key in value);
    if (isRecord && isObject(value) && !isWhole) return [field, { ...fallback, ...value }];
    return [field, value ?? fallback];
  });
  return { ...defaults, ...Object.fromEntries(restored) };
}

export const getPerpsNetwork = ({ isTestnet }: Pick<PerpsControllerState, 'isTestnet'>): PerpsNetwork =>
  isTestnet ? 'testnet' : 'mainnet';

export const isInFlight = ({ status }: { status: PerpsMoneyRequestStatus }): boolean =>
  status === 'pending' || status === 'bridging';

/** Whether a request is pending on the selected network. Records of older versions name none, which means mainnet. */
export const isInFlightOn = (
  request: Pick<PerpsMoneyRequest, 'status' | 'network'>,
  state: Pick<PerpsControllerState, 'isTestnet'>,
): boolean => isInFlight(request) && (request.network ?? 'mainnet') === getPerpsNetwork(state);

type SelectorState = Pick<PerpsControllerState, 'isTestnet'> & Partial<PerpsControllerState>;

export const selectOrderBookGrouping = (state: SelectorState, symbol: string): number | undefined =>
  state.tradeConfigurations?.[getPerpsNetwork(state)]?.[symbol]?.orderBookGrouping;

export const selectIsFirstTimeUser = (state: SelectorState): boolean =>
  state.isFirstTimeUser?.[getPerpsNetwork(state)] ?? true;
