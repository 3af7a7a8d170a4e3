import type { BridgeToken, HardwareWalletsSwapsEvent } from '@nembra/bridge-controller';

type Texts = Record<string, string | undefined>;

export const setSourceToken = (token: BridgeToken | undefined) => ({ type: 'SET_BRIDGE_SOURCE_TOKEN', token }) as const;
export const setDestToken = (token: BridgeToken | undefined) => ({ type: 'SET_BRIDGE_DEST_TOKEN', token }) as const;
export const setIsDestTokenManuallySet = (isSet: boolean) =>
  ({ type: 'SET_IS_BRIDGE_DEST_TOKEN_MANUALLY_SET', isSet }) as const;
export const setSourceAmount = (amount: string | undefined) => ({ type: 'SET_BRIDGE_SOURCE_AMOUNT', amount }) as const;
/** Sets the whole balance as the amount, which then follows changes of the balance. */
export const setSourceAmountAsMax = (amount: string | undefined) =>
  ({ type: 'SET_BRIDGE_SOURCE_AMOUNT_AS_MAX', amount }) as const;
export const setDestAmount = (amount: string | undefined) => ({ type: 'SET_BRIDGE_DEST_AMOUNT', amount }) as const;
export const setDestAddress = (address: string | undefined) => ({ type: 'SET_BRIDGE_DEST_ADDRESS', address }) as const;
export const setSelectedQuoteRequestId = (requestId: string | undefined) =>
  ({ type: 'SET_SELECTED_BRIDGE_QUOTE', requestId }) as const;
export const setSlippage = (slippage: string | undefined) => ({ type: 'SET_BRIDGE_SLIPPAGE', slippage }) as const;
export const setSlippageUserOverride = (slippage: string | undefined) =>
  ({ type: 'SET_BRIDGE_SLIPPAGE_USER_OVERRIDE', slippage }) as const;
export const setIsGasIncludedSTXSendBundleSupported = (isSupported: boolean) =>
  ({ type: 'SET_IS_GAS_INCLUDED_STX_SUPPORTED', isSupported }) as const;
export const setIsGasIncluded7702Supported = (isSupported: boolean) =>
  ({ type: 'SET_IS_GAS_INCLUDED_7702_SUPPORTED', isSupported }) as const;
export const setOrdersNetworkFilter = (chainId: string | undefined) =>
  ({ type: 'SET_ORDERS_NETWORK_FILTER', chainId }) as const;
export const incrementBridgeBalanceRefreshKey = () => ({ type: 'INCREMENT_BRIDGE_BALANCE_REFRESH_KEY' }) as const;
export const resetBridgeTokenInputs = () => ({ type: 'RESET_BRIDGE_TOKEN_INPUTS' }) as const;

export const setBatchSellSourceTokens = (tokens: BridgeToken[]) =>
  ({ type: 'SET_BATCH_SELL_SOURCE_TOKENS', tokens }) as const;
/** Sets the amounts by asset id. */
export const setBatchSellSourceTokenAmounts = (amounts: Texts) =>
  ({ type: 'SET_BATCH_SELL_SOURCE_TOKEN_AMOUNTS', amounts }) as const;
export const setBatchSellSourceTokenAmount = ({ assetId, amount }: { assetId: string; amount: string | undefined }) =>
  ({ type: 'SET_BATCH_SELL_SOURCE_TOKEN_AMOUNT', assetId, amount }) as const;
export const setBatchSellTokenSlippages = (slippages: Texts) =>
  ({ type: 'SET_BATCH_SELL_TOKEN_SLIPPAGES', slippages }) as const;
export const setBatchSellDestToken = (token: BridgeToken | undefined) =>
  ({ type: 'SET_BATCH_SELL_DEST_TOKEN', token }) as const;

export const updateHardwareWalletsSwaps = (event: HardwareWalletsSwapsEvent) =>
  ({ type: 'UPDATE_HARDWARE_WALLETS_SWAPS', event }) as const;
export const resetHardwareWalletsSwaps = () => ({ type: 'RESET_HARDWARE_WALLETS_SWAPS' }) as const;
