/*
 * Holds what the user has entered for a swap, bridge or batch sale, together with gas support
 * flags, a balance refresh counter and the progress of a hardware wallet. Each handler returns
 * only the fields that change, and createSliceReducer merges them into the state. Hardware events
 * are passed on to applyHardwareEvent, which works out the next progress from the current one.
 */
import { applyHardwareEvent, type BridgeToken } from '@nembra/bridge-controller';
import { type CreatedActions, createSliceReducer } from '~/reducers/createSliceReducer';
import type { BridgeState } from './types';

/**
 * Serves both as part of the initial state and as the result of a reset. The undefined values must
 * be written out, because the merge keeps the old value of a field that is left out. A new input
 * field has to be added here to be reset.
 */
const NO_INPUTS = {
  sourceToken: undefined,
  destToken: undefined,
  isDestTokenManuallySet: false,
  sourceAmount: undefined,
  isMaxSourceAmount: false,
  destAmount: undefined,
  destAddress: undefined,
  selectedQuoteRequestId: undefined,
  slippage: undefined,
  isSlippageUserOverride: false,
  batchSellSourceTokens: [],
  batchSellSourceTokenAmounts: {},
  batchSellTokenSlippages: {},
  batchSellDestToken: undefined,
} satisfies Partial<BridgeState>;

const NO_PROGRESS: BridgeState['hardwareWalletsSwaps'] = { steps: [], hasFailed: false };

export const initialBridgeState: BridgeState = {
  ...NO_INPUTS,
  isGasIncludedSTXSendBundleSupported: false,
  isGasIncluded7702Supported: false,
  balanceRefreshKey: 0,
  ordersNetworkFilter: undefined,
  hardwareWalletsSwaps: NO_PROGRESS,
};

export const bridgeReducer = createSliceReducer<BridgeState, CreatedActions<typeof import('~/actions/bridge')>>(
  initialBridgeState,
  {
    // The selected quote was made for the previous pair of tokens, so a change of either token
    // drops the selection.
    SET_BRIDGE_SOURCE_TOKEN: ({ token }) => ({ sourceToken: token, selectedQuoteRequestId: undefined }),
    SET_BRIDGE_DEST_TOKEN: ({ token }, { destToken, destAddress }) => ({
      destToken: token,
      selectedQuoteRequestId: undefined,
      // Clear the recipient if the new chain has another kind of address.
      destAddress: isOfOneKind(token, destToken) ? destAddress : undefined,
    }),
    SET_IS_BRIDGE_DEST_TOKEN_MANUALLY_SET: ({ isSet }) => ({ isDestTokenManuallySet: isSet }),
    SET_BRIDGE_SOURCE_AMOUNT: ({ amount }) => ({ sourceAmount: amount, isMaxSourceAmount: false }),
    SET_BRIDGE_SOURCE_AMOUNT_AS_MAX: ({ amount }) => ({ sourceAmount: amount, isMaxSourceAmount: true }),
    SET_BRIDGE_DEST_AMOUNT: ({ amount }) => ({ destAmount: amount }),
    SET_BRIDGE_DEST_ADDRESS: ({ address }) => ({ destAddress: address }),
    SET_SELECTED_BRIDGE_QUOTE: ({ requestId }) => ({ selectedQuoteRequestId: requestId }),
    // Both slippage actions write the same field; the flag records whether the user chose the
    // value, so each has to set it.
    SET_BRIDGE_SLIPPAGE: ({ slippage }) => ({ slippage, isSlippageUserOverride: false }),
    SET_BRIDGE_SLIPPAGE_USER_OVERRIDE: ({ slippage }) => ({ slippage, isSlippageUserOverride: true }),
    SET_IS_GAS_INCLUDED_STX_SUPPORTED: ({ isSupported }) => ({ isGasIncludedSTXSendBundleSupported: isSupported }),
    SET_IS_GAS_INCLUDED_7702_SUPPORTED: ({ isSupported }) => ({ isGasIncluded7702Supported: isSupported }),
    SET_ORDERS_NETWORK_FILTER: ({ chainId }) => ({ ordersNetworkFilter: chainId }),
    INCREMENT_BRIDGE_BALANCE_REFRESH_KEY: (_, { balanceRefreshKey }) => ({ balanceRefreshKey: balanceRefreshKey + 1 }),
    // The gas flags, the refresh counter, the orders filter and the hardware progress survive this
    // reset.
    RESET_BRIDGE_TOKEN_INPUTS: () => NO_INPUTS,
    SET_BATCH_SELL_SOURCE_TOKENS: ({ tokens }) => ({ batchSellSourceTokens: tokens }),
    SET_BATCH_SELL_SOURCE_TOKEN_AMOUNTS: ({ amounts }) => ({ batchSellSourceTokenAmounts: amounts }),
    SET_BATCH_SELL_SOURCE_TOKEN_AMOUNT: ({ assetId, amount }, { batchSellSourceTokenAmounts }) => ({
      batchSellSourceTokenAmounts: { ...batchSellSourceTokenAmounts, [assetId]: amount },
    }),
    SET_BATCH_SELL_TOKEN_SLIPPAGES: ({ slippages }) => ({ batchSellTokenSlippages: slippages }),
    SET_BATCH_SELL_DEST_TOKEN: ({ token }) => ({ batchSellDestToken: token }),
    UPDATE_HARDWARE_WALLETS_SWAPS: ({ event }, { hardwareWalletsSwaps }) => ({
      hardwareWalletsSwaps: applyHardwareEvent(hardwareWalletsSwaps, event),
    }),
    RESET_HARDWARE_WALLETS_SWAPS: () => ({ hardwareWalletsSwaps: NO_PROGRESS }),
  },
);

function isOfOneKind(left: BridgeToken | undefined, right: BridgeToken | undefined): boolean {
  // Reduces a chain id to its namespace: '0x1' and 'eip155:1' both give 'eip155', and
  // 'solana:5eykt' gives 'solana'. Without a token the result is undefined, which matches only
  // another missing token.
  const kindOf = (token: BridgeToken | undefined) =>
    token && (token.chainId.startsWith('0x') ? 'eip155' : token.chainId.split(':')[0]);
  return kindOf(left) === kindOf(right);
}
