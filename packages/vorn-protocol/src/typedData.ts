/*
 * Checks typed data from the back end before a wallet signs it, and rebuilds it from the checked
 * parts. The chain, the domain and the primary type are compared first, then the fields of that
 * type with the schema kept here. The result takes the name and version from the constant and only
 * the chain and salt from the answer, so other domain fields do not reach the signature.
 */
import type { Hex } from '@nembra/primitives';
import { isHash, requireVornChainId, requireVornList, requireVornObject, requireVornString } from './fields';
import { VornApiError } from './VornApiError';

export type VornTypedField = { name: string; type: string };

/**
 * Both values are compared strictly, so a version given as the number 1 is refused.
 */
export const VORN_TYPED_DATA_DOMAIN = { name: 'VORN Platform', version: '1' } as const;

/** The types that a wallet signs, with their fields in the order in which they are hashed. */
export const VORN_TYPED_DATA_SCHEMAS = {
  PositionRelease: toFields({
    chainId: 'uint256',
    positionId: 'string',
    owner: 'address',
    vornToken: 'address',
    vornAmount: 'uint256',
    vornRecipient: 'address',
    requestId: 'string',
    nonce: 'string',
    deadline: 'uint256',
  }),
  Claim: toFields({
    chainId: 'uint256',
    quoteId: 'string',
    owner: 'address',
    pointsAmount: 'uint256',
    vornAmount: 'uint256',
    vornRecipient: 'address',
    rateVersion: 'string',
    requestId: 'string',
    nonce: 'string',
    deadline: 'uint256',
  }),
  Redemption: toFields({
    chainId: 'uint256',
    quoteId: 'string',
    owner: 'address',
    vornReceivingAddress: 'address',
    uPayoutAddress: 'address',
    vornAmount: 'uint256',
    grossUsdt: 'uint256',
    feeUsdt: 'uint256',
    netUsdt: 'uint256',
    usdtRecipient: 'address',
    rateVersion: 'string',
    requestId: 'string',
    nonce: 'string',
    deadline: 'uint256',
  }),
};

export type VornPrimaryType = keyof typeof VORN_TYPED_DATA_SCHEMAS;

export type VornTypedData = {
  types: Record<string, VornTypedField[]>;
  primaryType: VornPrimaryType;
  /**
   * The salt comes from the answer and only has to have the form of a hash, whereas name and
   * version are fixed.
   */
  domain: typeof VORN_TYPED_DATA_DOMAIN & { chainId: number; salt: Hex };
  message: Record<string, unknown>;
};

/** Accepts only the expected type in the programme's domain: any other could be a permit for a token. */
export function parseVornTypedData(
  typedData: unknown,
  primaryType: VornPrimaryType,
  config: { chainId: number },
): VornTypedData {
  const label = `${primaryType} typed data`;
  const data = requireVornObject(typedData, label);
  const domain = requireVornObject(data.domain, `${label} domain`);
  const types = requireVornObject(data.types, `${label} types`);
  const chainId = requireVornChainId(domain.chainId, `${label} chainId`);
  const givenType = requireVornString(data.primaryType, `${label} primaryType`);
  const salt = requireVornString(domain.salt, `${label} salt`);
  const { name, version } = VORN_TYPED_DATA_DOMAIN;
  const isOurs = chainId === config.chainId && domain.name === name && domain.version === version;
  // This covers the type and the domain together, so the error does not tell which of them
  // differed.
  if (givenType !== primaryType || !isOurs || !isHash(salt)) throw new VornApiError(`VORN ${label} context is invalid`);

  const fields = readFields(types[primaryType], `${primaryType} schema`);
  // Comparing the JSON texts also compares the order, which matters because the hash of an EIP-712
  // type covers its fields in sequence. The same fields in another order would give another
  // signature.
  if (JSON.stringify(fields) !== JSON.stringify(VORN_TYPED_DATA_SCHEMAS[primaryType])) {
    throw new VornApiError(`VORN ${primaryType} schema is invalid`);
  }
  return {
    types: Object.fromEntries(
      Object.entries(types).map(([type, list]) => [type, readFields(list, `${primaryType} ${type} schema`)]),
    ),
    primaryType,
    domain: { name, version, chainId, salt },
    message: requireVornObject(data.message, `${label} message`),
  };
}

/**
 * Rebuilds each entry with `name` before `type`. The comparison of JSON texts depends on this: an
 * entry that arrives as type first, or with further keys, still yields the same text as the
 * schema.
 */
function readFields(list: unknown, label: string): VornTypedField[] {
  return requireVornList(list, label).map((entry) => {
    const { name, type } = requireVornObject(entry, label);
    return { name: requireVornString(name, label), type: requireVornString(type, label) };
  });
}

/**
 * Must remain a function declaration, because the schemas above call it while the module loads.
 * The fields keep the order in which they are written: { chainId: 'uint256', owner: 'address' }
 * becomes the entry for `chainId`, then the one for `owner`.
 */
function toFields(typeByName: Record<string, string>): VornTypedField[] {
  return Object.entries(typeByName).map(([name, type]) => ({ name, type }));
}
