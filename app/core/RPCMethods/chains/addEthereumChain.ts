import {
  ApprovalType,
  type Hex,
  isSameHex,
  type Json,
  NATIVE_ASSETS,
  type NetworkConfiguration,
  toEvmCaipChainId,
} from '@nembra/primitives';
import { EngineHolder } from '~/core/Engine/holder';
import { type NetworkToAdd, toNetworkConfiguration } from '~/core/Networks';
import type { AnalyticsProperties } from '~/util/analytics';
import { PopularList } from '~/util/networks';
import type { ChainHooks } from '../types';
import { findExistingNetwork } from './findExistingNetwork';
import { switchToNetwork } from './switchToNetwork';
import { type AddChainRequest, validateAddEthereumChainParams } from './validateAddEthereumChainParams';
import { validateRpcEndpoint } from './validateRpcEndpoint';

export type ChainMethodRequest = {
  /** The subject whose network changes. */
  subject: string;
  params: unknown;
  hooks: ChainHooks;
  analytics: AnalyticsProperties;
};

/**
 * Adds the network that a page describes if the user agrees, and switches the page to it. A network that the wallet
 * already has is not changed.
 */
export async function addEthereumChain({
  subject,
  params,
  hooks,
  analytics,
  requestUserApproval,
}: ChainMethodRequest & {
  requestUserApproval(approval: { type: string; requestData: Record<string, Json> }): Promise<unknown>;
}): Promise<null> {
  const described = validateAddEthereumChainParams(params);
  const { chainId } = described;
  const { NetworkController, NetworkEnablementController } = EngineHolder.context;
  const find = () => findExistingNetwork(chainId, NetworkController.state.networkConfigurationsByChainId);
  const wasKnown = find() !== undefined;
  // If the wallet knows the network itself, it uses its own node: a page's node could lie about balances and fees.
  const popular = PopularList.find((candidate) => candidate.chainId === chainId);
  const network = popular ?? toNetwork(described);
  const { nickname, ticker, rpcUrl, rpcPrefs } = network;
  if (!wasKnown) {
    if (!popular) await validateRpcEndpoint(rpcUrl, chainId);
    await requestUserApproval({
      type: ApprovalType.AddEthereumChain,
      requestData: {
        chainId,
        chainName: nickname,
        rpcUrl,
        ticker,
        blockExplorerUrl: rpcPrefs.blockExplorerUrl ?? null,
      },
    });
  }
  const configuration =
    find() ??
    NetworkEnablementController.keepSelectionWhile(() => NetworkController.addNetwork(toNetworkConfiguration(network)));
  await moveTo(configuration, { subject, hooks, analytics, autoApprove: !wasKnown });
  return null;
}

function toNetwork({
  chainId,
  chainName,
  ticker,
  firstValidRPCUrl,
  firstValidBlockExplorerUrl,
}: AddChainRequest): NetworkToAdd {
  const rpcPrefs = { blockExplorerUrl: firstValidBlockExplorerUrl ?? undefined };
  // Prices are looked up by the coin's symbol, so a page must not give a known coin the symbol of a more valuable one.
  const symbol = NATIVE_ASSETS[toEvmCaipChainId(chainId)]?.symbol ?? ticker;
  return { chainId, nickname: chainName, ticker: symbol, rpcUrl: firstValidRPCUrl, rpcPrefs };
}

export async function moveTo(
  { chainId, nativeCurrency, rpcEndpoints, defaultRpcEndpointIndex }: NetworkConfiguration,
  { subject, hooks, analytics, autoApprove }: Omit<ChainMethodRequest, 'params'> & { autoApprove: boolean },
): Promise<void> {
  const currentChainId: Hex = hooks.getCurrentChainIdForDomain(subject);
  // The page is on this network already, so there is nothing to ask.
  if (!autoApprove && isSameHex(currentChainId, chainId)) return;
  const { networkClientId, url } = rpcEndpoints[defaultRpcEndpointIndex]!;
  await switchToNetwork({
    origin: subject,
    chainId,
    networkClientId,
    nativeCurrency,
    rpcUrl: url,
    analytics,
    autoApprove,
    hooks: { ...hooks, fromNetworkConfiguration: hooks.getNetworkConfigurationByChainId(currentChainId) },
  });
}
