import type { Hex } from '@nembra/primitives';

// Whole amounts are decimal texts in smallest units, rates are in percent, and times in milliseconds.

/** An account's request to leave the pool. */
export type ExitRequest = {
  /** Tells it from all others. */
  positionTicket: string;
  /** When it can be claimed; "0" while nobody knows. */
  withdrawalTimestamp: string;
  /** "-1" while it has no place in the queue. */
  exitQueueIndex: string;
  /** When it was made, in seconds: the pool asks for it with a claim. */
  timestamp: string;
  totalShares: string;
  /** Not processed yet. */
  leftShares?: string;
  /** Processed, in coins. */
  claimedAssets?: string;
};

export type PooledStakes = {
  account: Hex;
  /** What the account has in the pool, its rewards included and its exit requests not. */
  assets: string;
  lifetimeRewards: string;
  exitRequests: ExitRequest[];
};
/** `exchangeRate` is what one share is worth, in coins. */
export type PooledStakesAnswer = { accounts: PooledStakes[]; exchangeRate: string };

export type VaultMetadata = {
  vaultAddress: Hex;
  apy: string;
  /** What the pool keeps of the rewards. */
  feePercent: string;
  /** The most that it takes. */
  capacity: string;
  totalAssets: string;
};
export type VaultDailyApy = { timestamp: number; dailyApy: string };
export type VaultApyAverages = Record<
  'oneDay' | 'oneWeek' | 'oneMonth' | 'threeMonths' | 'sixMonths' | 'oneYear',
  string
>;
/** What an account has earned in one day. */
export type DailyReward = { timestamp: number; reward: string };

export type LendingMarket = {
  id: string;
  /** Decimal. */
  chainId: number;
  /** "aave" */
  protocol: string;
  name: string;
  /** Of the pool. */
  address: Hex;
  /** What lending earns in a year. */
  netSupplyRate: number;
  /** The token that is lent, and the one that stands for it meanwhile. */
  underlying: { address: Hex };
  outputToken: { address: Hex };
};
export type LendingPositionRecord = { id: string; chainId: number; assets: string; market: LendingMarket };
export type LendingPositionHistoryEntry = { timestamp: number; assets: string; earned: string };
export type MarketApy = { timestamp: number; apy: number };
/** `averages` are those of the last 7, 30 and 90 days. */
export type HistoricMarketApys = {
  apys: MarketApy[];
  averages: Partial<Record<'sevenDay' | 'thirtyDay' | 'ninetyDay', { netSupplyRate: number }>>;
};

export type TronWitness = {
  address: string;
  name: string;
  /** What its voters earn in a year. */
  annualizedRate: string;
};
export type TronWitnesses = { witnesses: TronWitness[] };
