/*
 * Turns a delegation's caveats into a typed permission in two stages. Decoders are first narrowed
 * by enforcer addresses alone, then each candidate tries to decode the terms, and exactly one must
 * succeed. `reconstructDecodedPermission` finally joins the decoded data with the delegation's
 * parties and the requesting origin. Addresses are put in checksum form at the entry of each
 * stage, since later comparisons are by exact string.
 */
import type { Caveat } from '@nembra/delegation-controller';
import { type Hex, toChecksumAddress } from '@nembra/primitives';
import { EXECUTION_PERMISSION_EXPIRY_RULE_TYPE } from './constants';
import { makePermissionDecoderConfigs } from './decoderConfigs';
import type {
  ContractAddresses,
  DecodedPermission,
  PermissionData,
  PermissionDecoder,
  PermissionDecoderConfig,
  PermissionRule,
  PermissionType,
} from './types';

export function makePermissionDecoder(config: PermissionDecoderConfig): PermissionDecoder {
  const { permissionType, contractAddresses, requiredEnforcers, optionalEnforcers, rules } = config;
  return {
    permissionType,
    // Expects checksum addresses. Required enforcers must occur exactly as often as configured, so
    // a second nonce caveat gives 2 instead of 1 and the match fails. Repeated optional enforcers
    // pass here, but are refused when a rule decoder looks up their terms.
    caveatAddressesMatch(enforcers) {
      const count = (address: Hex) => enforcers.filter((enforcer) => enforcer === address).length;
      const hasRequired = [...requiredEnforcers].every(([address, expected]) => count(address) === expected);
      return (
        hasRequired &&
        enforcers.every((address) => requiredEnforcers.has(address) || optionalEnforcers.includes(address))
      );
    },
    validateAndDecodePermission(given) {
      const caveats = checksumCaveats(given);
      const data = config.validateAndDecodeData(caveats, contractAddresses);
      const request = { contractAddresses, caveats, requiredEnforcers: new Set(requiredEnforcers.keys()) };
      // Null means that the optional caveat is absent, so the rule is dropped. A malformed caveat
      // throws instead, which fails this whole decoder.
      const found = rules.map((decode) => decode(request)).filter((rule) => rule !== null);
      const expiry = found.find(({ type }) => type === EXECUTION_PERMISSION_EXPIRY_RULE_TYPE)?.data;
      // The `in` test narrows the data union, as `type` is a plain string and cannot do so. Null
      // means that no expiry rule was found.
      return { data, rules: found, expiry: expiry && 'timestamp' in expiry ? expiry.timestamp : null };
    },
  };
}

export function createPermissionDecodersForContracts(contractAddresses: ContractAddresses): PermissionDecoder[] {
  return makePermissionDecoderConfigs(contractAddresses).map(makePermissionDecoder);
}

/** The decoders whose required enforcers are all present, with no others except optional ones. */
export function findDecodersWithMatchingCaveatAddresses({
  enforcers,
  permissionDecoders,
}: {
  enforcers: Hex[];
  permissionDecoders: PermissionDecoder[];
}): PermissionDecoder[] {
  const addresses = enforcers.map(checksum);
  // The method is called detached from its decoder. That works because decoders keep their config
  // in a closure and do not use `this`.
  return permissionDecoders.filter(({ caveatAddressesMatch }) => caveatAddressesMatch(addresses));
}

type Decoded = ReturnType<PermissionDecoder['validateAndDecodePermission']> & { decoder: PermissionDecoder };

/** Throws unless exactly one decoder can read the caveats. */
export function selectUniqueDecoderAndDecodedPermission({
  candidateDecoders,
  caveats,
}: {
  candidateDecoders: PermissionDecoder[];
  caveats: Caveat[];
}): Decoded {
  const decoded: Decoded[] = [];
  const failures: unknown[] = [];
  for (const decoder of candidateDecoders) {
    // A failure here is expected: for a period of 3,600 seconds the periodic decoder succeeds
    // while the allowance decoder throws, which leaves one result.
    try {
      decoded.push({ ...decoder.validateAndDecodePermission(caveats), decoder });
    } catch (error) {
      failures.push(error);
    }
  }
  // Two successes are refused instead of taking the first, so overlapping validators cannot
  // silently pick a type by list order.
  const [first, second] = decoded;
  if (second) throw new Error('Multiple permission types match the caveats');
  if (first) return first;
  // With a single candidate, its own error is the most helpful.
  throw failures.length === 1 ? failures[0] : new Error('No permission type matches the caveats');
}

export function reconstructDecodedPermission({
  chainId,
  permissionType,
  delegator,
  delegate,
  authority,
  expiry,
  data,
  justification,
  rules,
  specifiedOrigin,
}: {
  chainId: Hex;
  permissionType: PermissionType;
  delegator: Hex;
  delegate: Hex;
  authority: Hex;
  expiry: number | null;
  data: PermissionData;
  justification: string;
  rules: PermissionRule[];
  specifiedOrigin: string;
}): DecodedPermission {
  // A delegation from another one is also limited by that one, which is not read here.
  if (!/^0xf{64}$/i.test(authority)) throw new Error('Invalid authority: must be the root authority');
  const permission = { type: permissionType, data, justification };
  return { chainId, from: delegator, to: delegate, expiry, origin: specifiedOrigin, permission, rules };
}

/**
 * Accepts one argument, so it can be handed straight to `map` without the index reaching
 * `toChecksumAddress`.
 */
const checksum = (address: Hex) => toChecksumAddress(address) as Hex;
const checksumCaveats = (caveats: Caveat[]) =>
  caveats.map((caveat) => ({ ...caveat, enforcer: checksum(caveat.enforcer) }));
