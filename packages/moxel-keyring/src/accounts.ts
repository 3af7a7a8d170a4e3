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

/** The older format, which does not contain the account's chains. */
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

/** Adds the chains to a stored record of the older format. Any other record is returned unchanged. */
export function migrateAccountV1(account: KeyringAccount | KeyringAccountV1): KeyringAccount {
  return isAccountV1(account) ? { ...account, scopes: getScopesForAccountV1(account) } : (account as KeyringAccount);
}

/** Converts a Moxel's account into the current format. Throws if it is not a valid account. */
export function transformAccount(account: unknown): KeyringAccount {
  const current = isAccountV1(account) ? migrateAccountV1(account) : account;
  assertKeyringAccount(current);
  return current.type === EthAccountType.Eoa ? { ...current, scopes: [EthScope.Eoa] } : current;
}

export function assertKeyringAccount(account: unknown): asserts account is KeyringAccount {
  assertStruct(account, KeyringAccountStruct);
}

/** The format in which an account is stored. */
export function normalizeAccount(account: KeyringAccount): KeyringAccount {
  return { ...account, address: normalizeAccountAddress(account) };
}

/** The address in the form that is compared and reported. */
export function normalizeAccountAddress({ type, address }: Pick<KeyringAccount, 'type' | 'address'>): string {
  return isEvmAccountType(type) ? address.toLowerCase() : address;
}

/**
 * These options place an account under a recovery phrase. The user would take it for their own, and send money to it.
 */
const ORIGIN_OPTIONS = ['entropy', 'entropySource', 'index', 'derivationPath'];

/**
 * Removes these options from accounts that a Moxel reports itself. The wallet's own Moxels are asked for their accounts
 * instead.
 */
export function withoutOrigin(account: KeyringAccount): KeyringAccount {
  const options = Object.entries(account.options).filter(([name]) => !ORIGIN_OPTIONS.includes(name));
  return { ...account, options: Object.fromEntries(options) as KeyringAccount['options'] };
}
