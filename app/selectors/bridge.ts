import {
  type BridgeAppState,
  DEFAULT_BRIDGE_CONTROLLER_STATE,
  isSolanaChainId,
  SortOrder,
  selectBridgeFeatureFlags as selectFlagsOf,
  selectBridgeQuotes as selectQuotesOf,
} from '@nembra/bridge-controller';
import { type BridgeHistoryItem, getBatchSellHistoryItemsForTxHash } from '@nembra/bridge-status-controller';
import { formatChainIdToCaip, formatChainIdToHex, isNonEvmChainId } from '@nembra/primitives';
import { createSelector } from 'reselect';
import type { RootState } from '~/store/types';
import {
  selectSelectedAccountGroupWithInternalAccountsAddresses,
  selectSelectedInternalAccountByScope,
} from './accountTreeController';
import { selectCurrencyRates } from './currencyRateController';
import { selectRemoteFeatureFlags } from './featureFlagController';
import { selectMultichainAssetsRates } from './multichain';
import { selectEvmNetworkConfigurationsByChainId } from './networkController';
import { selectTokenMarketData } from './tokenRatesController';

const NO_HISTORY: Record<string, BridgeHistoryItem> = Object.freeze({});

const selectBridgeControllerState = (state: RootState) =>
  state.engine.backgroundState.BridgeController ?? DEFAULT_BRIDGE_CONTROLLER_STATE;

/** The controllers' fields from which quotes are calculated. */
export const selectControllerFields: (state: RootState) => BridgeAppState = createSelector(
  [
    selectBridgeControllerState,
    selectCurrencyRates,
    selectTokenMarketData,
    selectMultichainAssetsRates,
    selectRemoteFeatureFlags,
  ],
  (controller, currencyRates, marketData, conversionRates, remoteFeatureFlags) =>
    ({ ...controller, currencyRates, marketData, conversionRates, remoteFeatureFlags }) as BridgeAppState,
);

export const selectBridgeFeatureFlags = (state: RootState) =>
  selectFlagsOf({ remoteFeatureFlags: selectRemoteFeatureFlags(state) as BridgeAppState['remoteFeatureFlags'] });

export const selectSourceToken = (state: RootState) => state.bridge.sourceToken;
export const selectDestToken = (state: RootState) => state.bridge.destToken;
export const selectIsDestTokenManuallySet = (state: RootState) => state.bridge.isDestTokenManuallySet;
export const selectSourceAmount = (state: RootState) => state.bridge.sourceAmount;
export const selectIsMaxSourceAmount = (state: RootState) => state.bridge.isMaxSourceAmount;
/** The recipient, if it is not the account itself. */
export const selectDestAddress = (state: RootState) => state.bridge.destAddress;
export const selectSelectedQuoteRequestId = (state: RootState) => state.bridge.selectedQuoteRequestId;
export const selectSlippage = (state: RootState) => state.bridge.slippage;
export const selectIsSlippageUserOverride = (state: RootState) => state.bridge.isSlippageUserOverride;
export const selectBridgeBalanceRefreshKey = (state: RootState) => state.bridge.balanceRefreshKey;
export const selectOrdersNetworkFilter = (state: RootState) => state.bridge.ordersNetworkFilter;
export const selectHardwareWalletsSwaps = (state: RootState) => state.bridge.hardwareWalletsSwaps;
export const selectBatchSellSourceTokens = (state: RootState) => state.bridge.batchSellSourceTokens;
export const selectBatchSellSourceTokenAmounts = (state: RootState) => state.bridge.batchSellSourceTokenAmounts;
export const selectBatchSellTokenSlippages = (state: RootState) => state.bridge.batchSellTokenSlippages;
export const selectBatchSellDestToken = (state: RootState) => state.bridge.batchSellDestToken;

export const selectIsSolanaSourced = (state: RootState): boolean => isSolanaChainId(selectSourceToken(state)?.chainId);

/** The quotes of the swap screen, the cheapest first. `activeQuote` is the user's selection, or else the first. */
export const selectBridgeQuotes = (state: RootState) => {
  const requestId = selectSelectedQuoteRequestId(state);
  const selectedQuote = requestId ? { quote: { requestId } } : null;
  return selectQuotesOf(selectControllerFields(state), { sortOrder: SortOrder.COST_ASC, selectedQuote });
};

/** At most one of the two is true: a relay bundle is preferred, else a batch of the account itself (EIP-7702). */
export const selectGasIncludedQuoteParams = createSelector(
  [
    (state: RootState) => state.bridge.isGasIncludedSTXSendBundleSupported,
    (state: RootState) => state.bridge.isGasIncluded7702Supported,
  ],
  (gasIncluded, is7702Supported) => ({ gasIncluded, gasIncluded7702: !gasIncluded && is7702Supported }),
);

/** The selected account's address on the source token's chain. */
export const selectSourceWalletAddress = (state: RootState): string | undefined => {
  const chainId = selectSourceToken(state)?.chainId;
  return chainId && selectSelectedInternalAccountByScope(state)(formatChainIdToCaip(chainId))?.address;
};

const selectRankedChains = createSelector(
  [selectBridgeFeatureFlags, selectEvmNetworkConfigurationsByChainId],
  ({ chainRanking }, networks) =>
    chainRanking.flatMap((chain) => {
      if (isNonEvmChainId(chain.chainId)) return chain;
      const network = networks[formatChainIdToHex(chain.chainId)];
      return network ? { ...chain, name: network.name } : [];
    }),
);

/** The networks that support swaps, in display order. */
export const selectAllowedChainRanking = createSelector(
  [selectRankedChains, (_state: RootState, enabledChainIds?: readonly string[]) => enabledChainIds],
  (ranking, enabledChainIds) => {
    if (!enabledChainIds) return ranking;
    const enabled = new Set(enabledChainIds.map(formatChainIdToCaip));
    return ranking.filter(({ chainId }) => enabled.has(chainId));
  },
);

/** The chains whose tokens can be swapped: hex ids of EVM chains, CAIP-2 ids of the others. */
export const selectEnabledSourceChains = createSelector([selectRankedChains], (ranking) =>
  ranking.map(({ chainId, name }) => ({
    chainId: isNonEvmChainId(chainId) ? chainId : formatChainIdToHex(chainId),
    name,
  })),
);

export const selectBridgeStatusState = (state: RootState) => state.engine.backgroundState.BridgeStatusController;

export const selectBridgeHistory = (state: RootState) => selectBridgeStatusState(state)?.txHistory ?? NO_HISTORY;

/** The trades of the selected accounts. */
export const selectBridgeHistoryForAccount = createSelector(
  [selectBridgeHistory, selectSelectedAccountGroupWithInternalAccountsAddresses],
  (history, addresses) => {
    const known = new Set(addresses.map(toComparable));
    return Object.fromEntries(Object.entries(history).filter(([, { account }]) => known.has(toComparable(account))));
  },
);

/** The batch sales that were executed by one transaction. */
export const selectBatchSellHistoryItemsForTxHash = createSelector(
  [selectBridgeHistoryForAccount, (_state: RootState, txHash: string | undefined) => txHash],
  getBatchSellHistoryItemsForTxHash,
);

/** Addresses outside the EVM are case-sensitive. */
const toComparable = (address: string) => (address.startsWith('0x') ? address.toLowerCase() : address);
