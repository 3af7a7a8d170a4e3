import { findNonEvmChain } from './chainNumbers';
import { type Hex, toHex } from './hex';

/** A CAIP-2 chain id, such as "eip155:1". */
export type CaipChainId = `${string}:${string}`;
/** A CAIP-10 account id: a chain id, ":" and an address on that chain. */
export type CaipAccountId = `${string}:${string}:${string}`;
/** A CAIP-19 asset type: a chain id, "/", an asset namespace, ":" and a reference, such as "eip155:1/slip44:60". */
export type CaipAssetType = `${string}:${string}/${string}:${string}`;
/** The CAIP-19 id of one item of a collection: an asset type, "/" and the item's id. */
export type CaipAssetId = `${CaipAssetType}/${string}`;

export const KnownCaipNamespace = {
  Eip155: 'eip155',
  Solana: 'solana',
  Bip122: 'bip122',
  Tron: 'tron',
  Stellar: 'stellar',
  /** The wallet itself, without a chain. */
  Wallet: 'wallet',
} as const;
export type KnownCaipNamespace = (typeof KnownCaipNamespace)[keyof typeof KnownCaipNamespace];

export type CaipChain = { namespace: string; reference: string };

const CHAIN = '(?<chainId>(?<namespace>[-a-z0-9]{3,8}):(?<reference>[-_a-zA-Z0-9]{1,32}))';
const ASSET_TYPE = `${CHAIN}/(?<assetNamespace>[-a-z0-9]{3,8}):(?<assetReference>[-.%a-zA-Z0-9]{1,128})`;
const CHAIN_ID = new RegExp(`^${CHAIN}$`);
const ACCOUNT_ID = new RegExp(`^${CHAIN}:(?<address>[-.%a-zA-Z0-9]{1,128})$`);
const ASSET = new RegExp(`^${ASSET_TYPE}$`);
const ASSET_ID = new RegExp(`^${ASSET_TYPE}/(?<tokenId>[-.%a-zA-Z0-9]{1,78})$`);

export function isCaipChainId(value: unknown): value is CaipChainId {
  return typeof value === 'string' && CHAIN_ID.test(value);
}

export function isCaipAccountId(value: unknown): value is CaipAccountId {
  return typeof value === 'string' && ACCOUNT_ID.test(value);
}

export function isCaipAssetType(value: unknown): value is CaipAssetType {
  return typeof value === 'string' && ASSET.test(value);
}

export function isCaipAssetId(value: unknown): value is CaipAssetId {
  return typeof value === 'string' && ASSET_ID.test(value);
}

export function parseCaipChainId(chainId: string): CaipChain {
  const { namespace, reference } = match<'namespace' | 'reference'>(CHAIN_ID, chainId, 'CAIP-2 chain ID');
  return { namespace, reference };
}

export function parseCaipAccountId(accountId: string): { address: string; chainId: CaipChainId; chain: CaipChain } {
  const { address, chainId, namespace, reference } = match<'address' | 'chainId' | 'namespace' | 'reference'>(
    ACCOUNT_ID,
    accountId,
    'CAIP-10 account ID',
  );
  return { address, chainId: chainId as CaipChainId, chain: { namespace, reference } };
}

export function parseCaipAssetType(assetType: string): {
  assetNamespace: string;
  assetReference: string;
  chainId: CaipChainId;
  chain: CaipChain;
} {
  const parts = match<'assetNamespace' | 'assetReference' | 'chainId' | 'namespace' | 'reference'>(
    ASSET,
    assetType,
    'CAIP-19 asset type',
  );
  const { assetNamespace, assetReference, chainId, namespace, reference } = parts;
  return { assetNamespace, assetReference, chainId: chainId as CaipChainId, chain: { namespace, reference } };
}

export function toCaipChainId(namespace: string, reference: string): CaipChainId {
  return parseable(`${namespace}:${reference}`, isCaipChainId, 'CAIP-2 chain ID');
}

export function toCaipAccountId(chainId: CaipChainId, address: string): CaipAccountId {
  return parseable(`${chainId}:${address}`, isCaipAccountId, 'CAIP-10 account ID');
}

/** Converts "0xe708" to "eip155:59144", for example. */
export function toEvmCaipChainId(chainId: Hex): CaipChainId {
  return toCaipChainId(KnownCaipNamespace.Eip155, BigInt(chainId).toString());
}

export function isNonEvmChainId(chainId: string | number): boolean {
  if (!isCaipChainId(chainId)) return findNonEvmChain(chainId) !== undefined;
  return parseCaipChainId(chainId).namespace !== KnownCaipNamespace.Eip155;
}

/** The hex id of an EVM chain that is given in hex or as a CAIP-2 id; undefined for any other string. */
export function getHexEvmChainId(chainId: string | undefined): Hex | undefined {
  if (!chainId || isNonEvmChainId(chainId)) return undefined;
  if (isCaipChainId(chainId)) return toHex(parseCaipChainId(chainId).reference);
  return chainId.startsWith('0x') ? (chainId as Hex) : undefined;
}

function match<Group extends string>(pattern: RegExp, text: string, form: string): Record<Group, string> {
  const groups = pattern.exec(text)?.groups;
  if (!groups) throw new Error(`Invalid ${form}: ${text}`);
  return groups as Record<Group, string>;
}

function parseable<Id extends string>(text: string, isId: (value: unknown) => value is Id, form: string): Id {
  if (!isId(text)) throw new Error(`Invalid ${form}: ${text}`);
  return text;
}
