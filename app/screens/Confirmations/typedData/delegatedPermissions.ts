import type { Caveat } from '@nembra/delegation-controller';
import { areAddressesEqual, type Hex, isHex } from '@nembra/primitives';
import type { SignatureRequest, TypedData, ValueTree } from '@nembra/signature-controller';
import type { DecodedPermission } from '@nembra/vantro-permissions-controller';
import { EngineHolder } from '~/core/Engine/holder';
import { findDelegationEnvironment } from '~/util/transactions';
import { getTypedData, readAddress, readSignedFields, toRecords } from './permits';

// Cached, because every row of the screen reads the permission. A request's data never change.
const readings = new WeakMap<TypedData, { permission?: DecodedPermission }>();

/**
 * Reads what the delegation in the data allows, from its signed fields only. Undefined for other data, and if any term
 * cannot be read.
 */
export function getDelegatedPermission(request: SignatureRequest | undefined): DecodedPermission | undefined {
  const data = getTypedData(request);
  if (!request || data?.primaryType !== 'Delegation') return undefined;
  const reading = readings.get(data) ?? { permission: readPermission(data, request) };
  readings.set(data, reading);
  return reading.permission;
}

function readPermission(data: TypedData, { chainId, messageParams }: SignatureRequest): DecodedPermission | undefined {
  const { domain, message } = readSignedFields(data);
  const [delegator, delegate] = [readAddress(message, 'delegator'), readAddress(message, 'delegate')];
  const authority = readHex(message, 'authority');
  const caveats = readCaveats(message);
  const manager = findDelegationEnvironment(Number(chainId))?.DelegationManager;
  // Only this contract enforces the terms of the delegation.
  const isBinding = manager !== undefined && areAddressesEqual(readAddress(domain, 'verifyingContract'), manager);
  if (!isBinding || !delegator || !delegate || !authority || !caveats) return undefined;
  const { origin = '' } = messageParams;
  try {
    return EngineHolder.context.VantroPermissionsController.decodePermissionFromPermissionContextForOrigin({
      origin,
      chainId,
      delegation: { caveats, delegator, delegate, authority },
      metadata: { justification: '', origin },
    });
  } catch {
    return undefined;
  }
}

/** Undefined if one caveat cannot be read, because the rest would look like the complete list. */
function readCaveats({ caveats }: ValueTree): Caveat[] | undefined {
  if (typeof caveats?.value !== 'object') return undefined;
  const read = toRecords(caveats.type, caveats.value).map((record) => ({
    enforcer: readAddress(record, 'enforcer'),
    terms: readHex(record, 'terms'),
    args: '0x',
  }));
  return read.every(({ enforcer, terms }) => enforcer && terms) ? (read as Caveat[]) : undefined;
}

function readHex(tree: ValueTree, name: string): Hex | undefined {
  const value = tree[name]?.value;
  return isHex(value) ? value : undefined;
}
