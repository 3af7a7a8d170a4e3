import {
  type CaipChainId,
  getHexEvmChainId,
  type Hex,
  isCaipChainId,
  isSafeChainId,
  toEvmCaipChainId,
  toHex,
} from '@nembra/primitives';
import { AppLogger } from '~/util/logger';

/** The hex id of an EVM chain, from its CAIP-2, decimal or hex id. Undefined for other chains. */
export function getEvmHexChainId(reference: string | undefined): Hex | undefined {
  if (!reference) return undefined;
  if (isCaipChainId(reference)) return getHexEvmChainId(reference);
  return isSafeChainId(reference) ? toHex(reference) : undefined;
}

/** The chain id of a provider's currency record. Providers write chain ids in different forms. */
export function getCaipChainIdFromCryptoCurrency(
  cryptoCurrency: { network?: { chainId?: string } } | undefined,
): CaipChainId | null {
  const chainId = cryptoCurrency?.network?.chainId;
  if (!chainId) return null;
  if (isCaipChainId(chainId)) return chainId;
  if (isSafeChainId(chainId)) return toEvmCaipChainId(toHex(chainId));
  const error = new Error(`getCaipChainIdFromCryptoCurrency: Invalid chainId format: ${chainId}`);
  AppLogger.error(error, { context: { name: 'getCaipChainIdFromCryptoCurrency', data: { cryptoCurrency } } });
  return null;
}
