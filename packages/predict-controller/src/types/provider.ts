import type { Hex } from '@nembra/primitives';
import type { TransactionMeta, TransactionType } from '@nembra/transaction-controller';
import type {
  OrderPreview,
  PredictAccountState,
  PredictActivityRecord,
  PredictPositionRecord,
  PredictUnrealizedPnL,
  Side,
} from './account';
import type {
  FilterOptionsParams,
  GetMarketsParams,
  ListMarketsParams,
  MarketPage,
  MarketSearchResult,
  MarketSeriesParams,
  PredictFilterOption,
  PredictMarketRecord,
  SearchMarketsParams,
} from './market';
import type {
  CryptoPriceParams,
  CryptoTargetPriceParams,
  PredictPricePoint,
  PriceHistoryParams,
  PriceQuery,
  PricesAnswer,
} from './prices';
import type { PredictSigner } from './signer';

/** What can be read from a venue without an account. Nothing here asks for a signature. */
export type PredictMarketProvider = {
  readonly providerId: string;
  readonly chainId: number;
  getMarketDetails(params: { marketId: string }): Promise<PredictMarketRecord>;
  /** In the order of the ids; markets that cannot be read are left out. */
  getMarketsByIds(marketIds: string[]): Promise<PredictMarketRecord[]>;
  getMarkets(params: GetMarketsParams): Promise<MarketPage>;
  listMarkets(params: ListMarketsParams): Promise<MarketPage>;
  listFilterOptions(params: FilterOptionsParams): Promise<PredictFilterOption[]>;
  searchMarkets(params: SearchMarketsParams): Promise<MarketSearchResult>;
  getMarketSeries(params: MarketSeriesParams): Promise<PredictMarketRecord[]>;
  getCarouselMarkets(): Promise<PredictMarketRecord[]>;
  getPriceHistory(params: PriceHistoryParams): Promise<PredictPricePoint[]>;
  getCryptoTargetPrice(params: CryptoTargetPriceParams): Promise<number | null>;
  getCryptoPriceHistory(params: CryptoPriceParams): Promise<PredictPricePoint[]>;
  getPrices(params: { queries: PriceQuery[] }): Promise<PricesAnswer>;
};

export type GetPositionsParams = {
  /** The owner's address, here and below; the venue itself knows owners by their trading wallet. */
  address: Hex;
  limit?: number;
  offset?: number;
  claimable?: boolean;
  marketId?: string;
  outcomeId?: string;
};
export type GetActivityParams = { address: Hex; limit?: number; offset?: number };
export type GetTradeTotalParams = { address: Hex; activity: Pick<PredictActivityRecord, 'id' | 'entry'> };
/** `isUnknown` is set when the check itself failed, which says nothing about the region. */
export type PredictEligibilityAnswer = { isEligible: boolean; country?: string; isUnknown?: boolean };

/** What a venue knows of an owner. Nothing here asks for a signature. */
export type PredictAccountProvider = {
  getAccountState(params: { ownerAddress: Hex }): Promise<PredictAccountState>;
  /** Like `getAccountState`, but answers from memory for some minutes. */
  getKnownAccountState(ownerAddress: Hex): Promise<PredictAccountState>;
  invalidateAccountState(ownerAddress: string): void;
  getPositions(params: GetPositionsParams): Promise<PredictPositionRecord[]>;
  getActivity(params: GetActivityParams): Promise<PredictActivityRecord[]>;
  /** What a bet has cost, or a sale has brought, with all fees. In dollars. */
  getTradeTotal(params: GetTradeTotalParams): Promise<number | undefined>;
  getUnrealizedPnL(params: { address: Hex }): Promise<PredictUnrealizedPnL | undefined>;
  /** In dollars. */
  getBalance(params: { address: Hex }): Promise<number>;
  isEligible(): Promise<PredictEligibilityAnswer>;
};

type OrderedToken = { marketId: string; outcomeId: string; outcomeTokenId: string };
/** `size` is in dollars for a purchase, in shares for a sale. */
export type PreviewOrderParams = OrderedToken & { side: Side; size: number; positionId?: string };
export type PreviewMaxBuyOrderParams = OrderedToken & { availableBalance: number };
export type PlaceOrderParams = { signer: PredictSigner; preview: OrderPreview };
/** What was filled: dollars spent and shares received for a purchase, the reverse for a sale. */
export type PlacedOrder = { orderId: Hex; spentAmount: number; receivedAmount: number };

/** Previews ask for no signature. */
export type PredictOrderProvider = {
  previewOrder(params: PreviewOrderParams & { signer: PredictSigner }): Promise<OrderPreview>;
  /** Null when the balance is too low to buy anything. */
  previewMaxBuyOrder(params: PreviewMaxBuyOrderParams & { signer: PredictSigner }): Promise<OrderPreview | null>;
  placeOrder(params: PlaceOrderParams): Promise<PlacedOrder>;
};

export type ClaimPreparation = {
  chainId: number;
  transactions: [{ params: { to: Hex; data: Hex }; type: TransactionType }];
  /** The outcomes that are claimed. */
  outcomeIds: string[];
};
export type WithdrawPreparation = {
  chainId: Hex;
  transaction: { params: { to: Hex; data: Hex; gas: Hex }; type: TransactionType };
  predictAddress: Hex;
};
/** `amount` is in dollars. */
export type SignedWithdraw = {
  callData: Hex;
  to?: Hex;
  amount: number;
  walletType: PredictAccountState['walletType'];
};
export type PublishClaimParams = {
  transactionMeta: TransactionMeta;
  signer: PredictSigner;
  positions: readonly PredictPositionRecord[];
};

export type PredictMoneyProvider = {
  prepareClaim(params: {
    positions: readonly PredictPositionRecord[];
    signer: PredictSigner;
  }): Promise<ClaimPreparation>;
  prepareWithdraw(params: { signer: PredictSigner }): Promise<WithdrawPreparation>;
  signWithdraw(params: { callData: string; signer: PredictSigner }): Promise<SignedWithdraw>;
  publishClaim(params: PublishClaimParams): Promise<{ transactionHash?: Hex }>;
};
