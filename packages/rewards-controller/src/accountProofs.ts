import {
  BtcAccountType,
  type CaipAccountId,
  type InternalAccount,
  isEvmAccountType,
  parseCaipChainId,
  SolAccountType,
  TrxAccountType,
  toCaipAccountId,
} from '@nembra/primitives';

/** The only text that is signed without asking the user. */
export const writeRewardsMessage = (address: string, timestamp: number) => `rewards,${address},${timestamp}`;

/**
 * Whether a text contains the rewards message, for any account. Its signature signs the account in, and the message
 * names no site, so a dapp must not get it signed.
 */
export const holdsRewardsMessage = (text: string): boolean => /^rewards,[^,\n]+,\d+\s*$/m.test(text);

/** EVM accounts come first, because they sign without a Moxel. */
export function sortAccounts(accounts: readonly InternalAccount[]): InternalAccount[] {
  const isEvm = ({ type }: InternalAccount) => type.startsWith('eip155:');
  return [...accounts.filter(isEvm), ...accounts.filter((account) => !isEvm(account))];
}

export type SigningChain = 'evm' | 'solana' | 'bitcoin' | 'tron';

export function getSigningChain({ type }: InternalAccount): SigningChain | undefined {
  if (isEvmAccountType(type)) return 'evm';
  if (type === SolAccountType.DataAccount) return 'solana';
  if (type === TrxAccountType.Eoa) return 'tron';
  return Object.values<string>(BtcAccountType).includes(type) ? 'bitcoin' : undefined;
}

/** A hardware device would have to confirm the signature, so its accounts cannot join. */
export function isOptInSupported(account: InternalAccount): boolean {
  return !/hardware/i.test(account.metadata.keyring.type) && getSigningChain(account) !== undefined;
}

/** Throws for an account without a chain. */
export function convertInternalAccountToCaipAccountId({ scopes: [scope], address }: InternalAccount): CaipAccountId {
  const { namespace, reference } = parseCaipChainId(scope!);
  return toCaipAccountId(`${namespace}:${reference}`, address);
}
