import { type CaipChainId, isCaipChainId, KnownCaipNamespace, parseCaipChainId, toEvmCaipChainId } from './caip';
import { findNonEvmChain, NON_EVM_CHAIN_NUMBERS } from './chainNumbers';
import { type Hex, toHex } from './hex';

/** The CAIP-2 id of a chain that is given in hex, decimal or CAIP-2 form. Throws for any other value. */
export function formatChainIdToCaip(chainId: string | number): CaipChainId {
  if (isCaipChainId(chainId)) return chainId;
  return findNonEvmChain(chainId) ?? toEvmCaipChainId(formatChainIdToHex(chainId));
}

/** The decimal id of a chain that is given in any form. Throws for a chain without a number. */
export function formatChainIdToDec(chainId: string | number): number {
  const caipChainId = formatChainIdToCaip(chainId);
  return NON_EVM_CHAIN_NUMBERS[caipChainId] ?? Number(formatChainIdToHex(caipChainId));
}

/** The hex id of an EVM chain that is given in hex, decimal or CAIP-2 form. Throws for any other value. */
export function formatChainIdToHex(chainId: string | number): Hex {
  const { namespace, reference } = isCaipChainId(chainId)
    ? parseCaipChainId(chainId)
    : { namespace: KnownCaipNamespace.Eip155, reference: String(chainId) };
  if (namespace !== KnownCaipNamespace.Eip155 || findNonEvmChain(chainId) || !/^(\d+|0x[\da-f]+)$/i.test(reference)) {
    throw new Error(`Invalid EVM chain ID: ${chainId}`);
  }
  return toHex(reference);
}

/** Like `formatChainIdToHex`, but returns any other value unchanged. */
export function safeFormatChainIdToHex(chainId: string): string {
  try {
    return formatChainIdToHex(chainId);
  } catch {
    return chainId;
  }
}
