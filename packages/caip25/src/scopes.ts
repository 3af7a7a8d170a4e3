import { type Hex, isCaipChainId, KnownCaipNamespace, parseCaipChainId, toHex } from '@nembra/primitives';

/** The scope that holds a new site's accounts before it has a chain. */
export const WALLET_EVM_SCOPE = `${KnownCaipNamespace.Wallet}:${KnownCaipNamespace.Eip155}` as const;

/** Whether a scope stands for the wallet and not for a chain. */
export function isWalletScope(scope: string): boolean {
  return scope.split(':', 1)[0] === KnownCaipNamespace.Wallet;
}

/** The kind of chain of a scope's accounts: "eip155" for "wallet:eip155". Undefined if the scope has no accounts. */
export function getAccountNamespace(scope: string): string | undefined {
  if (!isCaipChainId(scope)) return undefined;
  const { namespace, reference } = parseCaipChainId(scope);
  return namespace === KnownCaipNamespace.Wallet ? reference : namespace;
}

/** The hex chain id of an EVM scope; undefined for any other scope. */
export function getEvmChainIdOfScope(scope: string): Hex | undefined {
  const number = /^eip155:([1-9]\d{0,15})$/.exec(scope)?.[1];
  return number === undefined ? undefined : toHex(number);
}
