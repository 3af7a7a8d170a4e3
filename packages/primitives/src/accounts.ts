/*
 * Defines the account types, chain scopes and signing methods as constant strings, and the account
 * records built from them. A keyring reports a `KeyringAccount`, and `InternalAccount` adds the
 * wallet's metadata to it. An account's type gives its kind, and its scopes give the chains it
 * works on.
 */
import type { CaipChainId } from './caip';
import type { Json } from './json';

// These values are stored with every account and used in the Moxel protocol: never change one.
export const EthAccountType = { Eoa: 'eip155:eoa', Erc4337: 'eip155:erc4337' } as const;
/**
 * These values tell address formats apart, not networks: a mainnet and a testnet account can both
 * be `bip122:p2wpkh`, and differ only in their scopes.
 */
export const BtcAccountType = {
  P2pkh: 'bip122:p2pkh',
  P2sh: 'bip122:p2sh',
  P2wpkh: 'bip122:p2wpkh',
  P2tr: 'bip122:p2tr',
} as const;
export const SolAccountType = { DataAccount: 'solana:data-account' } as const;
export const TrxAccountType = { Eoa: 'tron:eoa' } as const;
export const XlmAccountType = { Account: 'stellar:account' } as const;
export const AnyAccountType = { Account: 'any:account' } as const;

/**
 * A value added to one of the objects above joins this union by itself, but a new object has to be
 * added here by hand.
 */
export type KeyringAccountType =
  | (typeof EthAccountType)[keyof typeof EthAccountType]
  | (typeof BtcAccountType)[keyof typeof BtcAccountType]
  | (typeof SolAccountType)[keyof typeof SolAccountType]
  | (typeof TrxAccountType)[keyof typeof TrxAccountType]
  | (typeof XlmAccountType)[keyof typeof XlmAccountType]
  | (typeof AnyAccountType)[keyof typeof AnyAccountType];

/**
 * Because `eip155:0` is a wildcard, a plain search of an account's scopes for `eip155:1` misses an
 * account that lists only the wildcard.
 */
export const EthScope = {
  /** Stands for every EVM chain. */
  Eoa: 'eip155:0',
  Mainnet: 'eip155:1',
  Testnet: 'eip155:11155111',
} as const;
export const BtcScope = {
  Mainnet: 'bip122:000000000019d6689c085ae165831e93',
  Testnet: 'bip122:000000000933ea01ad0ee984209779ba',
  Testnet4: 'bip122:00000000da84f2bafbbc53dee25a72ae',
  Signet: 'bip122:00000008819873e925422c1ff0f99f7c',
  Regtest: 'bip122:0f9188f13cb7b2c71f2a335e3a4fc328',
} as const;
/**
 * Solana references are case-sensitive, so a scope must not be lower-cased before it is compared
 * or used as a key.
 */
export const SolScope = {
  Mainnet: 'solana:5eykt4UsFv8P8NJdTREpY1vzqKqZKvdp',
  Testnet: 'solana:4uhcVJyU9pJkvQyS88uRDiswHScCkY3z',
  Devnet: 'solana:EtWTRABZaYq6iMfeYKouRu166VU2xqa1',
} as const;
export const TrxScope = { Mainnet: 'tron:728126428', Nile: 'tron:3448148188', Shasta: 'tron:2494104990' } as const;
export const XlmScope = { Pubnet: 'stellar:pubnet', Testnet: 'stellar:testnet' } as const;

export const EthMethod = {
  PersonalSign: 'personal_sign',
  Sign: 'eth_sign',
  SignTransaction: 'eth_signTransaction',
  SignTypedDataV1: 'eth_signTypedData_v1',
  SignTypedDataV3: 'eth_signTypedData_v3',
  SignTypedDataV4: 'eth_signTypedData_v4',
  PrepareUserOperation: 'eth_prepareUserOperation',
  PatchUserOperation: 'eth_patchUserOperation',
  SignUserOperation: 'eth_signUserOperation',
} as const;

export const KeyringAccountEntropyTypeOption = { Mnemonic: 'mnemonic' } as const;

/** The recovery phrase from which an account is derived, and its derivation path. */
export type KeyringAccountEntropy = {
  type: typeof KeyringAccountEntropyTypeOption.Mnemonic;
  /** The id of the keyring that holds the phrase. */
  id: string;
  derivationPath: string;
  groupIndex: number;
};

/**
 * `entropy` can be missing, so check it before reading the path or group index. Other keys may
 * hold any JSON value, or be present as undefined.
 */
export type KeyringAccountOptions = { entropy?: KeyringAccountEntropy } & { [key: string]: Json | undefined };

/** An account as its keyring reports it. */
export type KeyringAccount = {
  id: string;
  type: KeyringAccountType;
  address: string;
  scopes: CaipChainId[];
  options: KeyringAccountOptions;
  methods: string[];
};

export type InternalAccount = KeyringAccount & {
  metadata: {
    /** Empty until the account is named. */
    name: string;
    nameLastUpdatedAt?: number;
    importTime: number;
    /** In milliseconds; 0 for never. */
    lastSelected: number;
    keyring: { type: string };
    /**
     * `enabled` may be missing as well as false, and a truthiness test treats both alike.
     */
    moxel?: { id: string; name?: string; enabled?: boolean };
  };
};

/**
 * Compares whole values, not the `eip155:` prefix, so a new EVM account type returns false until
 * it is added here. `any:account` is false too.
 */
export function isEvmAccountType(type: KeyringAccountType): boolean {
  return type === EthAccountType.Eoa || type === EthAccountType.Erc4337;
}
