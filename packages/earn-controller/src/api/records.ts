import type { Hex } from '@nembra/primitives';

// Amounts are decimal strings in smallest units, rates are in percent, and times in milliseconds.

/** An account's request to leave the pool. */
export type ExitRequest = {
  /** The request's unique id. */
  positionTicket: string;
  /** When it can be claimed; "0" while that is unknown. */
  withdrawalTimestamp: string;
  /** The position in the queue; "-1" before it has one. */
  exitQueueIndex: string;
  /** When the request was made, in seconds. The pool needs it for a claim. */
  timestamp: string;
  totalShares: string;
  /** The shares that are not processed yet. */
  leftShares?: string;
  /** The processed part, in coins. */
  claimedAssets?: string;
};

export type PooledStakes = {
  account: Hex;
  /** The account's balance in the pool, with rewards but without exit requests. */
  assets: string;
  lifetimeRewards: string;
  exitRequests: ExitRequest[];
};
/** `exchangeRate` is the value of one share in coins. */
export type PooledStakesAnswer = { accounts: PooledStakes[]; exchangeRate: string };

export type VaultMetadata = {
  vaultAddress: Hex;
  apy: string;
  /** The pool's fee on rewards. */
  feePercent: string;
  /** The most that the pool accepts. */
  capacity: string;
  totalAssets: string;
};
export type VaultDailyApy = { timestamp: number; dailyApy: string };
export type VaultApyAverages = Record<
  'oneDay' | 'oneWeek' | 'oneMonth' | 'threeMonths' | 'sixMonths' | 'oneYear',
  string
>;
/** An account's reward for one day. */
export type DailyReward = { timestamp: number; reward: string };

export type LendingMarket = {
  id: string;
  /** The decimal chain id. */
  chainId: number;
  /** For example "aave". */
  protocol: string;
  name: string;
  /** The address of the pool. */
  address: Hex;
  /** The yearly interest rate. */
  netSupplyRate: number;
  /** `underlying` is the token that is lent; `outputToken` represents it in the account meanwhile. */
  underlying: { address: Hex };
  outputToken: { address: Hex };
};
export type LendingPositionRecord = { id: string; chainId: number; assets: string; market: LendingMarket };
export type LendingPositionHistoryEntry = { timestamp: number; assets: string; earned: string };
export type MarketApy = { timestamp: number; apy: number };
/** `averages` cover the last 7, 30 and 90 days. */
export type HistoricMarketApys = {
  apys: MarketApy[];
  averages: Partial<Record<'sevenDay' | 'thirtyDay' | 'ninetyDay', { netSupplyRate: number }>>;
};

export type TronWitness = {
  address: string;
  name: string;
  /** The yearly reward for the witness's voters. */
  annualizedRate: string;
};
export type TronWitnesses = { witnesses: TronWitness[] };
