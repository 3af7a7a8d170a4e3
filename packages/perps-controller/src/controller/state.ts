import type { StateMetadata } from '@nembra/controller-host';
import type { BalanceNote } from '@nembra/network-controller';
import { isObject } from '@nembra/primitives';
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

/** Stored: add, never change. */
export enum InitializationState {
  Uninitialized = 'uninitialized',
  Initialized = 'initialized',
  Failed = 'failed',
}

/** Money that was asked to move. "pending" and "bridging" are under way. */
export type PerpsMoneyRequestStatus = 'pending' | 'bridging' | 'completed' | 'failed';

type PerpsMoneyRequest = {
  id: string;
  timestamp: number;
  /** In dollars. */
  amount: DecimalText;
  asset: string;
  accountAddress: string;
  /** Absent in records of older versions, which knew one network. */
  network?: PerpsNetwork;
  status: PerpsMoneyRequestStatus;
  success: boolean;
  txHash?: string;
  /** The exchange's time of the newest entry in its ledger before: whatever belongs to the request is newer. */
  ledgerTime?: number;
};

export type PerpsWithdrawalRequest = PerpsMoneyRequest & {
  /** What the exchange's ledger names it by, once it was signed. */
  withdrawalId?: string;
  /** What the account had before. Absent where the chain cannot tell whether the money has arrived. */
  note?: BalanceNote;
  /** The transfers since then that have brought other withdrawals. */
  othersArrivals?: string[];
};

export type PerpsDepositRequest = PerpsMoneyRequest & {
  /** Of the wallet's transaction that carries it. */
  transactionId?: string;
  /** What became of the order that the deposit was made for. */
  order?: 'waiting' | 'placed' | 'dropped';
  /** The entry of the exchange's ledger that completed it. */
  ledgerId?: string;
};

export type PerpsDepositResult = {
  success: boolean;
  amount?: DecimalText;
  txHash?: string;
  error?: string;
  /** Of a deposit for an order. After "dropped" the money stands in the perps balance. */
  order?: 'placed' | 'dropped';
  /** The order was placed without something that belongs to it, such as its stop loss. */
  warning?: string;
};

export type PerpsTradeConfiguration = {
  leverage?: number;
  /** What stood in the order form when it was left. */
  pendingConfig?: Record<string, unknown> & { timestamp: number };
  /** The step of the order book's prices. */
  orderBookGrouping?: number;
};

export type PerpsMarketFilterPreferences = { optionId: string; direction: PerpsSortDirection };

export type PerpsPaymentToken = { description?: string; address: string; chainId: string; symbol: string };

export type PerpsMarketCacheEntry = {
  data: PerpsMarketData[];
  timestamp: number;
  /** These three only when the rows come from the terminal. */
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
  /** Older versions stored one text. */
  marketFilterPreferences: PerpsMarketFilterPreferences | string;
  proLayoutPreferences: PerpsProLayoutPreferences;
  mode: PerpsMode;
  hip3ConfigVersion: number;
  selectedPaymentToken: PerpsPaymentToken | null;
  cachedMarketDataByProvider: Record<string, PerpsMarketCacheEntry>;
  cachedUserDataByProvider: Record<string, PerpsUserCacheEntry>;
  /** Absent until the user has chosen one. */
  maxSlippageBps?: number;
};

const kept = { persist: true, includeInStateLogs: true, includeInDebugSnapshot: false, usedInUi: true };
const passing = { ...kept, persist: false };
/** What the user owns and does is nobody's business. */
const keptPrivately = { ...kept, includeInStateLogs: false };
const passingPrivately = { ...passing, includeInStateLogs: false };

export const perpsControllerMetadata: StateMetadata<PerpsControllerState> = {
  activeProvider: kept,
  isTestnet: kept,
  initializationState: passing,
  initializationError: passing,
  initializationAttempts: passing,
  // Of the account that is selected: the next start may begin with another.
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
  // Counts the changes since the lists of the build, with which every start begins.
  hip3ConfigVersion: passing,
  selectedPaymentToken: kept,
  // They have files of their own, which are read at once.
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

/** A stored record laid over the defaults, also within the maps by network: an older version may have known less. */
export function restorePerpsControllerState(stored: Partial<PerpsControllerState> = {}): PerpsControllerState {
  const defaults = getDefaultPerpsControllerState();
  const restored = Object.entries(stored).map(([field, value]) => {
    const fallback = defaults[field as keyof PerpsControllerState];
    const isRecord = isObject(fallback) && !Array.isArray(fallback);
    // What is whole keeps its identity, so that nothing is written at start.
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

/** Under way on the network that is in use. Records of older versions knew one. */
export const isInFlightOn = (
  request: Pick<PerpsMoneyRequest, 'status' | 'network'>,
  state: Pick<PerpsControllerState, 'isTestnet'>,
): boolean => isInFlight(request) && (request.network ?? 'mainnet') === getPerpsNetwork(state);

type SelectorState = Pick<PerpsControllerState, 'isTestnet'> & Partial<PerpsControllerState>;

export const selectOrderBookGrouping = (state: SelectorState, symbol: string): number | undefined =>
  state.tradeConfigurations?.[getPerpsNetwork(state)]?.[symbol]?.orderBookGrouping;

export const selectIsFirstTimeUser = (state: SelectorState): boolean =>
  state.isFirstTimeUser?.[getPerpsNetwork(state)] ?? true;
