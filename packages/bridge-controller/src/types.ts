import type { AccountsControllerActions } from '@nembra/accounts-controller';
import type { AssetsControllerActions } from '@nembra/assets-controller';
import type {
  ActionsOf,
  ControllerGetStateAction,
  ControllerStateChangeEvent,
  Messenger,
} from '@nembra/controller-host';
import type { MoxelControllerActions } from '@nembra/moxel-utils';
import type { NetworkControllerActions } from '@nembra/network-controller';
import type { AuthenticationControllerActions } from '@nembra/profile-sync-controller';
import type { RemoteFeatureFlagControllerActions } from '@nembra/remote-feature-flag-controller';
import type { AbortReason, FeatureId, RequestStatus } from './enums';
import type { AssetExchangeRate, QuoteResponse } from './quotes/types';
import type { BatchSellTradesResponse, QuoteStreamComplete, TokenFeature } from './schemas';

/** The request for a swap or bridge. */
export type BridgeQuoteRequest = {
  /** A chain id in any format. */
  srcChainId: string;
  srcTokenAddress: string;
  destChainId: string;
  destTokenAddress: string;
  /** In the token's smallest unit. */
  srcTokenAmount: string;
  walletAddress: string;
  destWalletAddress?: string;
  /** In percent. */
  slippage?: number;
  insufficientBal?: boolean;
  resetApproval?: boolean;
  gasIncluded?: boolean;
  gasIncluded7702?: boolean;
  fee?: number | string;
  aggIds?: string[];
  bridgeIds?: string[];
};
export type DraftQuoteRequest = Partial<BridgeQuoteRequest>;

/** The analytics properties of the request. The controller itself uses only the first two. */
export type QuoteRequestContext = {
  feature_id?: FeatureId;
  token_security_type_destination?: string | null;
  [property: string]: unknown;
};

export type InputPrimaryDenomination = 'token_amount' | 'fiat_value';

export type BridgeControllerState = {
  quoteRequest: DraftQuoteRequest[];
  quotes: QuoteResponse[];
  /** The time from the last change of the request to its first quote. */
  quotesInitialLoadTime: number | null;
  quotesLastFetched: number | null;
  quotesLoadingStatus: RequestStatus | null;
  quoteFetchError: string | null;
  quotesRefreshCount: number;
  /** By CAIP-19 id. */
  assetExchangeRates: Record<string, AssetExchangeRate>;
  minimumBalanceForRentExemptionInLamports: string | null;
  tokenWarnings: TokenFeature[];
  tokenSecurityTypeDestination: string | null;
  quoteStreamComplete: QuoteStreamComplete | null;
  batchSellTrades: BatchSellTradesResponse | null;
  batchSellTradesLoadingStatus: RequestStatus | null;
  /** The unit in which the user types the amount. A reset keeps it. */
  inputPrimaryDenomination?: InputPrimaryDenomination;
};

export type BridgeControllerMethods = {
  stopPollingForQuotes(reason?: AbortReason, context?: QuoteRequestContext): void;
  trackUnifiedSwapBridgeEvent(eventName: string, properties?: Record<string, unknown>): void;
};

export type BridgeControllerActions =
  | ControllerGetStateAction<'BridgeController', BridgeControllerState>
  | ActionsOf<'BridgeController', BridgeControllerMethods>;
export type BridgeControllerEvents = ControllerStateChangeEvent<'BridgeController', BridgeControllerState>;

export type BridgeControllerMessenger = Messenger<
  'BridgeController',
  | BridgeControllerActions
  | AccountsControllerActions
  | AssetsControllerActions
  | AuthenticationControllerActions
  | MoxelControllerActions
  | NetworkControllerActions
  | RemoteFeatureFlagControllerActions,
  BridgeControllerEvents
>;
