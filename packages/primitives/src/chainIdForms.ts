import { type CaipChainId, isCaipChainId, KnownCaipNamespace, parseCaipChainId, toEvmCaipChainId } from './caip';
import { type Hex, toHex } from './hex';

/** The CAIP-2 id of a chain given as hex, decimal or CAIP-2. Fails for any other value. */
export function formatChainIdToCaip(chainId: string | number): CaipChainId {
  return isCaipChainId(chainId) ? chainId : toEvmCaipChainId(formatChainIdToHex(chainId));
}

/** The hex id of an EVM chain given as hex, decimal or CAIP-2. Fails for any other value. */
export function formatChainIdToHex(chainId: string | number): Hex {
  const { namespace, reference } = isCaipChainId(chainId)
    ? parseCaipChainId(chainId)
    : { namespace: KnownCaipNamespace.Eip155, reference: String(chainId) };
  if (namespace !== KnownCaipNamespace.Eip155 || !/^(\d+|0x[\da-f]+)$/i.test(reference)) {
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
