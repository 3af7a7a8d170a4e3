import { type CaipChainId, isCaipChainId, KnownCaipNamespace, parseCaipChainId, toEvmCaipChainId } from './caip';
import { findNonEvmChain, NON_EVM_CHAIN_NUMBERS } from './chainNumbers';
import { type Hex, toHex } from './hex';

/** The CAIP-2 id of a chain given as hex, decimal or CAIP-2. Fails for any other value. */
export function formatChainIdToCaip(chainId: string | number): CaipChainId {
  if (isCaipChainId(chainId)) return chainId;
  return findNonEvmChain(chainId) ?? toEvmCaipChainId(formatChainIdToHex(chainId));
}

/** The decimal number of a chain given in any form. Fails for a chain that has none. */
export function formatChainIdToDec(chainId: string | number): number {
  const caipChainId = formatChainIdToCaip(chainId);
  return NON_EVM_CHAIN_NUMBERS[caipChainId] ?? Number(formatChainIdToHex(caipChainId));
}

/** The hex id of an EVM chain given as hex, decimal or CAIP-2. Fails for any other value. */
export function formatChainIdToHex(chainId: string | number): Hex {
  const { namespace, reference } = isCaipChainId(chainId)
    ? parseCaipChainId(chainId)
    : { namespace: KnownCaipNamespace.Eip155, reference: String(chainId) };
  if (namespace !== KnownCaipNamespace.Eip155 || findNonEvmChain(chainId) || !/^(\d+|0x[\da-f]+)$/i.test(reference)) {
    throw new Error(`Invalid EVM chain ID: ${chainId}`);
  }
  return toHex(reference);
}

/** The same, but what is no EVM chain's id comes back as it is. */
export function safeFormatChainIdToHex(chainId: string): string {
  try {
    return formatChainIdToHex(chainId);
  } catch {
    return chainId;
  }
}
