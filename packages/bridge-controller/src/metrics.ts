/*
 * Derives analytics values from accounts, quotes and draft requests. The functions are pure, and a
 * draft may still lack its tokens or its destination, so gaps become fixed fallback values instead
 * of errors.
 */
import type { InternalAccount } from '@nembra/primitives';
import { formatAddressToAssetId, formatChainIdToCaip } from '@nembra/primitives';
import { isCrossChain } from './chains';
import { BRIDGE_DEFAULT_SLIPPAGE } from './quotes/defaults';
import type { Quote } from './schemas';
import type { DraftQuoteRequest } from './types';

export const MetricsSwapType = { SINGLE: 'single_chain', CROSSCHAIN: 'crosschain' } as const;
export type MetricsSwapType = (typeof MetricsSwapType)[keyof typeof MetricsSwapType];

export const MetricsActionType = { SWAPBRIDGE_V1: 'swapbridge-v1' } as const;

/**
 * A request without a destination chain counts as single-chain.
 */
export const getSwapType = (srcChainId: string | number, destChainId: string | number | undefined): MetricsSwapType =>
  isCrossChain(srcChainId, destChainId) ? MetricsSwapType.CROSSCHAIN : MetricsSwapType.SINGLE;

/**
 * Without any bridge the id is repeated, so a bridgeId of 'x' gives 'x_x'.
 */
export const formatProviderLabel = ({ bridgeId, bridges }: Pick<Quote, 'bridgeId' | 'bridges'>): string =>
  `${bridgeId}_${bridges[0] ?? bridgeId}`;

/**
 * A slippage left undefined is not custom, and neither is the default entered by hand.
 */
export const isCustomSlippage = (slippage: number | undefined): boolean =>
  slippage !== undefined && slippage !== BRIDGE_DEFAULT_SLIPPAGE;

/** The keyring name of the hardware device that signs for an account; null for keys on this phone. */
export function getAccountHardwareType(account: Pick<InternalAccount, 'metadata'> | undefined): string | null {
  const type = account?.metadata.keyring.type ?? '';
  // Matches the whole word in any case and returns the full name: 'Some Hardware' is returned,
  // while 'HardwareKey' gives null.
  return /\bHardware\b/i.test(type) ? type : null;
}

/** The analytics properties of every request. */
export function getRequestParams(
  { srcChainId, srcTokenAddress = '', destChainId, destTokenAddress }: DraftQuoteRequest,
  tokenSecurityTypeDestination: string | null,
) {
  // The fallbacks differ by side: an unknown source token becomes '', but an unknown destination
  // chain or token becomes null.
  return {
    chain_id_source: srcChainId && formatChainIdToCaip(srcChainId),
    chain_id_destination: destChainId ? formatChainIdToCaip(destChainId) : null,
    token_address_source: formatAddressToAssetId(srcTokenAddress, srcChainId) ?? '',
    token_address_destination:
      (destTokenAddress !== undefined && formatAddressToAssetId(destTokenAddress, destChainId)) || null,
    token_security_type_destination: tokenSecurityTypeDestination,
  };
}
