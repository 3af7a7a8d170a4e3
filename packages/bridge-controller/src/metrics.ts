import type { InternalAccount } from '@nembra/primitives';
import { isCrossChain } from './chains';
import { BRIDGE_DEFAULT_SLIPPAGE } from './quotes/defaults';
import type { Quote } from './schemas';

export const MetricsSwapType = { SINGLE: 'single_chain', CROSSCHAIN: 'crosschain' } as const;
export type MetricsSwapType = (typeof MetricsSwapType)[keyof typeof MetricsSwapType];

export const MetricsActionType = { SWAPBRIDGE_V1: 'swapbridge-v1' } as const;

export const getSwapType = (srcChainId: string | number, destChainId: string | number | undefined): MetricsSwapType =>
  isCrossChain(srcChainId, destChainId) ? MetricsSwapType.CROSSCHAIN : MetricsSwapType.SINGLE;

export const formatProviderLabel = ({ bridgeId, bridges }: Pick<Quote, 'bridgeId' | 'bridges'>): string =>
  `${bridgeId}_${bridges[0] ?? bridgeId}`;

export const isCustomSlippage = (slippage: number | undefined): boolean =>
  slippage !== undefined && slippage !== BRIDGE_DEFAULT_SLIPPAGE;

/** The kind of device that signs for an account, as its keyring is called; nothing for keys on this phone. */
export function getAccountHardwareType(account: Pick<InternalAccount, 'metadata'> | undefined): string | null {
  const type = account?.metadata.keyring.type ?? '';
  return /\bHardware\b/i.test(type) ? type : null;
}
