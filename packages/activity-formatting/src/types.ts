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
  /** Lets the account hold a token, on a chain where that has to be asked for. */
  | 'assetActivation'
  | 'assetDeactivation'
  /** Crypto for money, and money for crypto. */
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

/** What is done on a perps market: a limit waits for its price, a stop closes at one. */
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

/** Seen from the user's account. */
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
  /** It has left its place and waits to be claimed. */
  isAwaited?: boolean;
};

export const GAS_FEE_SPONSORED = 'gas-fee-sponsored';

export type ActivityFee = Pick<ActivityTokenAmount, 'amount' | 'decimals' | 'symbol' | 'assetId'> & {
  /** "base" is the network fee in the chain's coin, "gasToken" the same paid in a token. */
  type: 'base' | 'gasToken' | 'bridge' | typeof GAS_FEE_SPONSORED | (string & {});
};

/** What does not apply is absent. */
export type ActivityData = {
  from?: string;
  to?: string;
  token?: ActivityTokenAmount;
  sourceToken?: ActivityTokenAmount;
  destinationToken?: ActivityTokenAmount;
  /** In the place of `sourceToken`, where several tokens were sold at once. */
  soldTokens?: readonly ActivityTokenAmount[];
  /** What was paid or got for an NFT. */
  paymentToken?: ActivityTokenAmount;
  /** The money of a payment that could not be carried out. */
  isRefund?: boolean;
  fees?: ActivityFee[];
};

/** The record that an item was made of: a line for each source. */
export type ActivityRaw =
  | { type: 'localTransaction'; data: LocalTransactionGroup }
  | { type: 'apiEvmTransaction'; data: AccountTransaction }
  // Each area reads its own records.
  | { type: 'rampOrder' | 'predictActivity'; data: object }
  | { type: 'perpsTransaction'; data: { type: 'trade' | 'order' | 'funding' } };

/** One entry of the activity, whatever its source. Never changed: rows are drawn again only for another object. */
export type ActivityItem = {
  type: ActivityKind;
  chainId: CaipChainId;
  status: ActivityStatus;
  /** Milliseconds. */
  timestamp: number;
  hash?: string;
  /** For an item that need not have a hash, such as an order: unique among all sources. */
  id?: string;
  raw?: ActivityRaw;
  /** What a search finds it by, beside its kind, its tokens and its addresses. */
  keywords?: string;
  data: ActivityData;
};

export type GroupedActivityListItem =
  { type: 'pending-header' } | { type: 'date-header'; date: number } | { type: 'item'; item: ActivityItem };

export type TokenMetadata = { symbol?: string; decimals?: number };

/** A transaction with its speed-ups and cancels. */
export type LocalTransactionGroup = {
  /** Tells what was asked for. */
  initialTransaction: TransactionMeta;
  /** Tells what became of it. */
  primaryTransaction: TransactionMeta;
  /** The earliest first. */
  transactions: TransactionMeta[];
  nonce?: string;
  /** The record that counts is a cancel. One that came too late does not count. */
  hasCancelled: boolean;
  hasRetried: boolean;
  fees?: ActivityFee[];
  nativeAssetSymbol?: string;
  /** The called contract, where the wallet knows it as a token. */
  contractTokenMetadata?: TokenMetadata & { address?: string; amount?: string };
  isHardwareWalletAccount?: boolean;
};
