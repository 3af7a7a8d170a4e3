import type { BridgeToken, HardwareWalletsSwapsState } from '@nembra/bridge-controller';

/** What the user is putting together on the swap screens. */
export type BridgeState = {
  sourceToken: BridgeToken | undefined;
  destToken: BridgeToken | undefined;
  /** The wallet no longer chooses it. */
  isDestTokenManuallySet: boolean;
  /** In whole tokens, as typed. */
  sourceAmount: string | undefined;
  isMaxSourceAmount: boolean;
  destAmount: string | undefined;
  /** Who receives, when it is not the account itself. */
  destAddress: string | undefined;
  selectedQuoteRequestId: string | undefined;
  /** In percent; absent: the quote chooses. */
  slippage: string | undefined;
  isSlippageUserOverride: boolean;
  isGasIncludedSTXSendBundleSupported: boolean;
  isGasIncluded7702Supported: boolean;
  /** A new value has the balance read again. */
  balanceRefreshKey: number;
  /** CAIP-2 */
  ordersNetworkFilter: string | undefined;
  batchSellSourceTokens: BridgeToken[];
  batchSellSourceTokenAmounts: Record<string, string | undefined>;
  batchSellTokenSlippages: Record<string, string | undefined>;
  batchSellDestToken: BridgeToken | undefined;
  hardwareWalletsSwaps: HardwareWalletsSwapsState;
};
