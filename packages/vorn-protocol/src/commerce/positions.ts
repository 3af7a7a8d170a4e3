/*
 * Parses the positions and the points balance of a wallet and calculates what a position can still
 * release. Both parsers refuse a record of another wallet, and amounts stay decimal strings until
 * getVornPositionAvailable converts them to bigint.
 */
import { withoutUndefined } from '@nembra/primitives';
import {
  fieldsOf,
  isAbsent,
  readOptional,
  requireVornAddress,
  requireVornDateTime,
  requireVornObject,
  requireVornRawAmount,
  requireVornString,
} from '../fields';
import { assertAddressMatches } from '../matches';
import { VornPositionStatus } from '../statuses';
import { invalidVornField } from '../VornApiError';
import type { VornPointsBalance, VornPosition } from './types';

export function parsePosition(answer: unknown, wallet: string, index: number): VornPosition {
  const label = `position ${index}`;
  const { data, required } = fieldsOf(answer, label);
  const owner = required('owner', requireVornAddress);
  // A record without a kind counts as LEGACY. One that is present must match exactly, so "power"
  // in lower case is refused.
  const kind = isAbsent(data.kind) ? 'LEGACY' : data.kind;
  if (kind !== 'LEGACY' && kind !== 'POWER') throw invalidVornField(`${label} kind`);
  const initialPrincipalUsdt = required('initialPrincipalUsdt', requireVornRawAmount);
  // The position's own value takes precedence, even "0", because only a missing one is replaced. A
  // POWER position then uses its initial principal, while for a LEGACY one the field is left out.
  const ownPower = readOptional(requireVornRawAmount, data.powerUsdtRaw, `${label} powerUsdtRaw`);
  assertAddressMatches(owner, wallet, `${label} owner`);
  return withoutUndefined({
    id: required('id', requireVornString),
    owner,
    orderId: required('orderId', requireVornString),
    kind,
    powerUsdtRaw: ownPower ?? (kind === 'POWER' ? initialPrincipalUsdt : undefined),
    initialPrincipalUsdt,
    activePrincipalUsdt: required('activePrincipalUsdt', requireVornRawAmount),
    reservedPrincipalUsdt: required('reservedPrincipalUsdt', requireVornRawAmount),
    releasedPrincipalUsdt: required('releasedPrincipalUsdt', requireVornRawAmount),
    initialVorn: required('initialVorn', requireVornRawAmount),
    releasedVorn: required('releasedVorn', requireVornRawAmount),
    reservedVorn: required('reservedVorn', requireVornRawAmount),
    status: required('status', requireVornString),
    fundedAt: required('fundedAt', requireVornDateTime),
    createdAt: required('createdAt', requireVornDateTime),
  });
}

/** The VORN that can still be released from the position, in smallest units. */
export function getVornPositionAvailable({ status, initialVorn, releasedVorn, reservedVorn }: VornPosition): bigint {
  // With 10 initial, 3 released and 2 reserved, 5 are available. Bigint keeps amounts exact beyond
  // 2^53.
  const available = BigInt(initialVorn) - BigInt(releasedVorn) - BigInt(reservedVorn);
  // A negative difference gives 0, as does a status other than active, whatever the amounts are.
  return status === VornPositionStatus.Active && available > 0n ? available : 0n;
}

/**
 * The three amounts are required: a missing one is not read as zero.
 */
export function parsePoints(answer: unknown, sessionWallet: string): VornPointsBalance {
  const data = requireVornObject(answer, 'points');
  const wallet = requireVornAddress(data.wallet, 'points wallet');
  assertAddressMatches(wallet, sessionWallet, 'points wallet');
  return {
    wallet,
    available: requireVornRawAmount(data.available, 'points available'),
    reserved: requireVornRawAmount(data.reserved, 'points reserved'),
    lifetimeEarned: requireVornRawAmount(data.lifetimeEarned, 'points lifetimeEarned'),
  };
}
