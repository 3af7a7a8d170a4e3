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

/** The one text that is signed without a question. */
export const writeRewardsMessage = (address: string, timestamp: number) => `rewards,${address},${timestamp}`;

/** Whether a text holds that one, for any account. Whoever has it signed is taken for the member, and no site is named. */
export const holdsRewardsMessage = (text: string): boolean => /^rewards,[^,\n]+,\d+\s*$/m.test(text);

/** EVM accounts first: they sign at once. */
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

/** A device would ask its owner to confirm: none is ever asked. */
export function isOptInSupported(account: InternalAccount): boolean {
  return !/hardware/i.test(account.metadata.keyring.type) && getSigningChain(account) !== undefined;
}

/** Fails for an account without a chain. */
export function convertInternalAccountToCaipAccountId({ scopes: [scope], address }: InternalAccount): CaipAccountId {
  const { namespace, reference } = parseCaipChainId(scope!);
  return toCaipAccountId(`${namespace}:${reference}`, address);
}
