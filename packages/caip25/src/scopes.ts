import { type Hex, isCaipChainId, KnownCaipNamespace, parseCaipChainId, toHex } from '@nembra/primitives';

/** Gives a new site its accounts before it has a chain. */
export const WALLET_EVM_SCOPE = `${KnownCaipNamespace.Wallet}:${KnownCaipNamespace.Eip155}` as const;

/** Whether a scope stands for the wallet itself, and for no chain. */
export function isWalletScope(scope: string): boolean {
  return scope.split(':', 1)[0] === KnownCaipNamespace.Wallet;
}

/** The kind of chain whose accounts a scope carries; nothing where it carries none. "wallet:eip155" is "eip155". */
export function getAccountNamespace(scope: string): string | undefined {
  if (!isCaipChainId(scope)) return undefined;
  const { namespace, reference } = parseCaipChainId(scope);
  return namespace === KnownCaipNamespace.Wallet ? reference : namespace;
}

/** The hex id of the EVM chain that a scope stands for; nothing for any other scope. */
export function getEvmChainIdOfScope(scope: string): Hex | undefined {
  const number = /^eip155:([1-9]\d{0,15})$/.exec(scope)?.[1];
  return number === undefined ? undefined : toHex(number);
}
