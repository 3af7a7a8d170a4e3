/*
 * Decides which chains an account supports, and whether it comes from a recovery phrase. The
 * checks for chains all end in anyScopesMatch, which knows the special rules for EVM chains; the
 * check for namespaces compares only the text before the colon. The BIP-44 checks also narrow the
 * account's type for the caller.
 */
import type { KeyringAccountEntropy } from './accounts';
import { EthScope, type InternalAccount, type KeyringAccount, KeyringAccountEntropyTypeOption } from './accounts';
import { type CaipChainId, isCaipChainId, KnownCaipNamespace, parseCaipChainId } from './caip';

/** An account that is derived from a recovery phrase. */
export type Bip44Account<Account extends KeyringAccount = InternalAccount> = Account & {
  options: { entropy: KeyringAccountEntropy };
};

/** Whether an account with these scopes supports the requested chain. */
export function anyScopesMatch(scopes: readonly string[] | undefined, requested: string): boolean {
  if (!Array.isArray(scopes) || scopes.length === 0) return false;
  // Equal strings match even if they are no CAIP chain ids, so this comes before the check of the
  // format.
  if (scopes.includes(requested)) return true;
  if (!isCaipChainId(requested)) return false;
  const { namespace, reference } = parseCaipChainId(requested);
  if (namespace !== KnownCaipNamespace.Eip155) return false;
  // Reference 0 asks for any EVM chain, so "eip155:1" satisfies "eip155:0". Any other EVM chain
  // needs its own scope, which was ruled out above, or the general EOA scope: "eip155:1" alone
  // does not satisfy "eip155:137".
  return reference === '0' ? scopes.some((scope) => scope.startsWith('eip155:')) : scopes.includes(EthScope.Eoa);
}

export function scopeMatches(scope: string, requested: string): boolean {
  return anyScopesMatch([scope], requested);
}

/**
 * True if at least one scope supports at least one of the chains. Missing or empty lists give
 * false.
 */
export function hasChainIdSupport(scopes: readonly string[] | undefined, chainIds: readonly CaipChainId[]): boolean {
  return scopes?.some((scope) => chainIds.some((chainId) => scopeMatches(scope, chainId))) ?? false;
}

export function hasNamespaceSupport(scopes: readonly string[] | undefined, namespaces: ReadonlySet<string>): boolean {
  return (
    scopes?.some((scope) => {
      // "eip155:1" gives "eip155", and a scope without a colon gives itself. A scope that begins
      // with a colon has no namespace and is refused, whatever the set contains.
      const namespace = scope.split(':', 1)[0];
      return Boolean(namespace) && namespaces.has(namespace!);
    }) ?? false
  );
}

export function isBip44Account<Account extends KeyringAccount>(account: Account): account is Bip44Account<Account> {
  return account.options.entropy?.type === KeyringAccountEntropyTypeOption.Mnemonic;
}

/**
 * Throws for other accounts, so that code after the call can read options.entropy without a check.
 */
export function assertIsBip44Account<Account extends KeyringAccount>(
  account: Account,
): asserts account is Bip44Account<Account> {
  if (!isBip44Account(account)) throw new Error('Account is not BIP-44 compatible');
}
