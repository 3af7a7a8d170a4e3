import { getPermittedEthChainIds } from '@nembra/caip25';
import { createAsyncMiddleware, createScaffoldMiddleware, type Middleware } from '@nembra/json-rpc-engine';
import { type Hex, isSameHex, type Json } from '@nembra/primitives';
import { getEIP7702ChainsOfFlags, type TransactionParams } from '@nembra/transaction-controller';
import { EngineHolder } from '~/core/Engine/holder';
import { getCaip25Value, getPermittedAccounts } from '~/core/Permissions';
import { ReduxService } from '~/core/redux/ReduxService';
import { validateRequest } from '~/core/SecurityAlerts';
import { selectRemoteFeatureFlags } from '~/selectors/featureFlagController';
import { selectIsRelayEnabled } from '~/selectors/featureFlagController/pay';
import { isTestNet } from '~/util/networks';
import { addTransaction, addTransactionBatch } from '~/util/transaction-controller';
import { bringInAsset } from './bringInAsset';
import { checkPermittedChain } from './checkActiveAccountAndChainId';
import {
  type CapabilitiesHooks,
  getAccountKeyringType,
  getCallsStatus,
  getCapabilities,
  processSendCalls,
  type SendCallsHooks,
  walletGetCallsStatus,
  walletGetCapabilities,
  walletSendCalls,
} from './eip5792';

/** Answers the wallet calls of EIP-5792. */
export function createEip5792Middleware(): Middleware {
  return createScaffoldMiddleware({
    wallet_getCapabilities: createAsyncMiddleware((request, response) =>
      walletGetCapabilities(request, response, {
        getPermittedAccountsForOrigin: () => getPermittedAccounts(request.origin ?? ''),
        getCapabilities: (address, chainIds) =>
          getSessionCapabilities(address, listChains(request.origin ?? '', chainIds)),
      }),
    ),
    wallet_sendCalls: createAsyncMiddleware((request, response) => {
      const hooks: SendCallsHooks = {
        ...capabilityHooks,
        getPermittedAccountsForOrigin: () => getPermittedAccounts(request.origin ?? ''),
        addTransaction: async (params: TransactionParams, options) => {
          const { result } = await addTransaction(params, { ...options, actionId: request.key });
          // Until this resolves, the user may still refuse.
          await result;
        },
        addTransactionBatch,
        bringInAsset: (asset, assetRequest) =>
          bringInAsset(asset, { ...assetRequest, origin: request.origin, actionId: request.key }),
        validateSecurity: (securityAlertId, { method, params, origin }, chainId) =>
          validateRequest(
            { id: request.key, jsonrpc: '2.0', method, params, origin, networkClientId: request.networkClientId },
            { transactionMeta: { chainId, networkClientId: request.networkClientId }, securityAlertId },
          ),
        claim: request.claim,
      };
      return walletSendCalls(request, response, {
        getPermittedAccountsForOrigin: hooks.getPermittedAccountsForOrigin,
        processSendCalls: (sendCalls) => {
          checkPermittedChain(request.origin ?? '', sendCalls.chainId);
          return processSendCalls(hooks, EngineHolder.controllerMessenger, sendCalls, request);
        },
      });
    }),
    wallet_getCallsStatus: createAsyncMiddleware((request, response) =>
      walletGetCallsStatus(request, response, {
        // Each site sees its own batches only.
        getCallsStatus: (id) => getCallsStatus(EngineHolder.controllerMessenger, id, request.origin),
      }),
    ),
  });
}

/** Returns by chain what an account offers to a site beyond plain transactions. */
export function getSessionCapabilities(address: Hex, chainIds: Hex[]): Promise<Record<string, Json>> {
  return getCapabilities(capabilityHooks, address, chainIds);
}

const capabilityHooks: CapabilitiesHooks = {
  isAtomicBatchSupported: (request) => EngineHolder.context.TransactionController.isAtomicBatchSupported(request),
  getDismissSmartAccountSuggestionEnabled: () =>
    EngineHolder.context.PreferencesController.state.dismissSmartAccountSuggestionEnabled,
  // The payment services know no test networks, and only mainstream networks have contracts for smart accounts.
  isAuxiliaryFundsSupported: (chainId) => {
    const state = ReduxService.store.getState();
    const chainIds = getEIP7702ChainsOfFlags(selectRemoteFeatureFlags(state));
    return !isTestNet(chainId) && selectIsRelayEnabled(state) && chainIds.some((known) => isSameHex(known, chainId));
  },
  getKeyringType: (address) => getAccountKeyringType(address, EngineHolder.controllerMessenger),
};

/** Returns the chains that a site may use, limited to the requested ones. */
function listChains(origin: string, requested: Hex[] | undefined): Hex[] {
  const value = getCaip25Value(origin);
  const bound = value ? getPermittedEthChainIds(value) : [];
  const { networkConfigurationsByChainId } = EngineHolder.context.NetworkController.state;
  const usable = bound.length > 0 ? bound : (Object.keys(networkConfigurationsByChainId) as Hex[]);
  return requested ? usable.filter((chainId) => requested.some((wanted) => isSameHex(wanted, chainId))) : usable;
}
