import type { BridgeToken, HardwareWalletsSwapsState } from '@nembra/bridge-controller';

export type BridgeState = {
  sourceToken: BridgeToken | undefined;
  destToken: BridgeToken | undefined;
  /** Whether the user has chosen the target token. Then the wallet no longer suggests one. */
  isDestTokenManuallySet: boolean;
  /** In whole tokens, as typed. */
  sourceAmount: string | undefined;
  isMaxSourceAmount: boolean;
  destAmount: string | undefined;
  /** The recipient, if it isn't the account itself. */
  destAddress: string | undefined;
  selectedQuoteRequestId: string | undefined;
  /** In percent; if absent, the quote decides. */
  slippage: string | undefined;
  isSlippageUserOverride: boolean;
  isGasIncludedSTXSendBundleSupported: boolean;
  isGasIncluded7702Supported: boolean;
  /** Changing this number reloads the balance. */
  balanceRefreshKey: number;
  /** CAIP-2 */
  ordersNetworkFilter: string | undefined;
  batchSellSourceTokens: BridgeToken[];
  batchSellSourceTokenAmounts: Record<string, string | undefined>;
  batchSellTokenSlippages: Record<string, string | undefined>;
  batchSellDestToken: BridgeToken | undefined;
  hardwareWalletsSwaps: HardwareWalletsSwapsState;
};
