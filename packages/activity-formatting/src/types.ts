import type { AccountTransaction } from '@nembra/api-platform-client';
import type { CaipChainId } from '@nembra/primitives';
import type { TransactionMeta } from '@nembra/transaction-controller';

export type ActivityKind =
  | 'send'
  | 'receive'
  | 'swap'
  | 'bridge'
  | 'wrap'
  | 'unwrap'
  | 'stake'
  | 'unstake'
  | 'stakingClaim'
  | 'stakingVote'
  | 'lendingDeposit'
  | 'lendingWithdrawal'
  | 'approveSpendingCap'
  | 'increaseSpendingCap'
  | 'revokeSpendingCap'
  | 'nftMint'
  | 'nftBuy'
  | 'nftSell'
  | 'contractDeployment'
  | 'contractInteraction'
  /** Allows an account to hold a token, on chains that require it. */
  | 'assetActivation'
  | 'assetDeactivation'
  /** Purchases and sales of crypto for money. */
  | 'buy'
  | 'sell'
  | 'predictionsAddFunds'
  | 'predictionsWithdrawFunds'
  | 'predictionPlaced'
  | 'predictionCashedOut'
  | 'predictionClaimWinnings'
  | 'perpsAddFunds'
  | 'perpsWithdrawFunds'
  | 'perpsFunding'
  | PerpsActivityKind
  | 'moneyAddFunds'
  | 'moneyWithdrawFunds'
  | 'convert'
  | 'claimKusdBonus';

/** Kinds of perps orders. */
export const PERPS_ORDER_KINDS = [
  'marketShort',
  'stopMarketCloseShort',
  'marketCloseShort',
  'limitShort',
  'limitCloseShort',
  'marketLong',
  'stopMarketCloseLong',
  'marketCloseLong',
  'limitLong',
  'limitCloseLong',
] as const;
export type PerpsActivityKind = (typeof PERPS_ORDER_KINDS)[number];

export const isPerpsOrderKind = (kind: string): kind is PerpsActivityKind =>
  (PERPS_ORDER_KINDS as readonly string[]).includes(kind);

export type ActivityStatus = 'pending' | 'success' | 'failed' | 'cancelled';

/** The direction, from the account's view. */
export type ActivityDirection = 'in' | 'out';

export type ActivityTokenAmount = {
  direction: ActivityDirection;
  /** Smallest units, as decimal or hex text. An NFT has none. */
  amount?: string;
  decimals?: number;
  /** For an NFT, the name of its collection. */
  symbol?: string;
  assetId?: string;
  isUnlimitedApproval?: boolean;
  /** Whether it was unstaked and waits to be claimed. */
  isAwaited?: boolean;
};

export const GAS_FEE_SPONSORED = 'gas-fee-sponsored';

export type ActivityFee = Pick<ActivityTokenAmount, 'amount' | 'decimals' | 'symbol' | 'assetId'> & {
  /** "base" is the network fee in the chain's coin, "gasToken" the same paid in a token. */
  type: 'base' | 'gasToken' | 'bridge' | typeof GAS_FEE_SPONSORED | (string & {});
};

/** The details of an item. Fields that don't apply are absent. */
export type ActivityData = {
  from?: string;
  to?: string;
  token?: ActivityTokenAmount;
  sourceToken?: ActivityTokenAmount;
  destinationToken?: ActivityTokenAmount;
  /** Replaces `sourceToken` or `token` if several tokens were sold or sent at once. */
  soldTokens?: readonly ActivityTokenAmount[];
  /** The money paid or received for an NFT. */
  paymentToken?: ActivityTokenAmount;
  /** Whether this is the refund of a failed payment. */
  isRefund?: boolean;
  fees?: ActivityFee[];
};

/** The record behind an item, by source. */
export type ActivityRaw =
  | { type: 'localTransaction'; data: LocalTransactionGroup }
  | { type: 'apiEvmTransaction'; data: AccountTransaction }
  // Each feature reads its own records.
  | { type: 'rampOrder' | 'predictActivity'; data: object }
  | { type: 'perpsTransaction'; data: { type: 'trade' | 'order' | 'funding' } };

/** An item of Activity, from any source. It is immutable: rows are drawn again only for a new object. */
export type ActivityItem = {
  type: ActivityKind;
  chainId: CaipChainId;
  status: ActivityStatus;
  /** Milliseconds. */
  timestamp: number;
  hash?: string;
  /** A unique id for items that can lack a hash, such as orders. */
  id?: string;
  raw?: ActivityRaw;
  /** Extra search texts, besides kind, tokens and addresses. */
  keywords?: string;
  data: ActivityData;
};

export type GroupedActivityListItem =
  { type: 'pending-header' } | { type: 'date-header'; date: number } | { type: 'item'; item: ActivityItem };

export type TokenMetadata = { symbol?: string; decimals?: number };

/** A transaction with its speed-ups and cancellations. */
export type LocalTransactionGroup = {
  /** The original request. */
  initialTransaction: TransactionMeta;
  /** The record with the outcome. */
  primaryTransaction: TransactionMeta;
  /** The earliest first. */
  transactions: TransactionMeta[];
  nonce?: string;
  /** Whether the transaction was cancelled successfully. */
  hasCancelled: boolean;
  hasRetried: boolean;
  fees?: ActivityFee[];
  nativeAssetSymbol?: string;
  /** The called contract, if it is a known token. */
  contractTokenMetadata?: TokenMetadata & { address?: string; amount?: string };
  isHardwareWalletAccount?: boolean;
};
