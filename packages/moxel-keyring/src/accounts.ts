import { assertStruct, KeyringAccountStruct, KeyringAccountV1Struct } from '@nembra/keyring-records';
import {
  BtcAccountType,
  BtcScope,
  type CaipChainId,
  EthAccountType,
  EthScope,
  isEvmAccountType,
  type KeyringAccount,
  SolAccountType,
  SolScope,
  TrxAccountType,
  TrxScope,
  XlmAccountType,
  XlmScope,
} from '@nembra/primitives';
import * as v from 'valibot';

/** The older form, which does not tell on which chains the account is used. */
export type KeyringAccountV1 = Omit<KeyringAccount, 'scopes'>;

const { P2pkh, P2sh, P2wpkh, P2tr } = BtcAccountType;
const BITCOIN_TYPES: readonly string[] = [P2pkh, P2sh, P2wpkh, P2tr];
const MAINNET_BITCOIN_ADDRESS = /^(bc1|[13])/i;

const SCOPES: Readonly<Record<string, readonly CaipChainId[]>> = {
  [EthAccountType.Erc4337]: [EthScope.Testnet],
  [SolAccountType.DataAccount]: [SolScope.Mainnet, SolScope.Testnet, SolScope.Devnet],
  [TrxAccountType.Eoa]: [TrxScope.Mainnet, TrxScope.Nile, TrxScope.Shasta],
  [XlmAccountType.Account]: [XlmScope.Pubnet, XlmScope.Testnet],
};

export function isAccountV1(account: unknown): account is KeyringAccountV1 {
  return v.is(KeyringAccountV1Struct, account);
}

export function getScopesForAccountV1({ type, address }: KeyringAccountV1): CaipChainId[] {
  if (BITCOIN_TYPES.includes(type)) {
    return [MAINNET_BITCOIN_ADDRESS.test(address) ? BtcScope.Mainnet : BtcScope.Testnet];
  }
  return [...(SCOPES[type] ?? [EthScope.Eoa])];
}

/** Gives a stored record of the older form its chains. Any other record comes back as it is. */
export function migrateAccountV1(account: KeyringAccount | KeyringAccountV1): KeyringAccount {
  return isAccountV1(account) ? { ...account, scopes: getScopesForAccountV1(account) } : (account as KeyringAccount);
}

/** The current form of what a Moxel tells of an account. Fails for what is no account. */
export function transformAccount(account: unknown): KeyringAccount {
  const current = isAccountV1(account) ? migrateAccountV1(account) : account;
  assertKeyringAccount(current);
  return current.type === EthAccountType.Eoa ? { ...current, scopes: [EthScope.Eoa] } : current;
}

export function assertKeyringAccount(account: unknown): asserts account is KeyringAccount {
  assertStruct(account, KeyringAccountStruct);
}

/** The form in which an account is held. */
export function normalizeAccount(account: KeyringAccount): KeyringAccount {
  return { ...account, address: normalizeAccountAddress(account) };
}

/** The address under which an account is compared and told of. */
export function normalizeAccountAddress({ type, address }: Pick<KeyringAccount, 'type' | 'address'>): string {
  return isEvmAccountType(type) ? address.toLowerCase() : address;
}

/** By these an account stands under a recovery phrase, among the user's own, and gets their money. */
const ORIGIN_OPTIONS = ['entropy', 'entropySource', 'index', 'derivationPath'];

/** For what a Moxel tells by itself: the wallet's own are asked for their accounts. */
export function withoutOrigin(account: KeyringAccount): KeyringAccount {
  const options = Object.entries(account.options).filter(([name]) => !ORIGIN_OPTIONS.includes(name));
  return { ...account, options: Object.fromEntries(options) as KeyringAccount['options'] };
}
