/*
 * Checks a caveat's value against the schema for its type. `findCaveatFault` describes the fault
 * as text, and `checkCaveatValue` turns that text into an error.
 */
import type { MoxelCaveatType } from '@nembra/moxel-utils';
import type { Caveat } from '@nembra/permission-controller';
import { rpcErrors } from '@nembra/primitives';
import * as v from 'valibot';
import { caveatSchemas } from './permissionValues';
import { describeIssue } from './validateParams';

/** Throws when a caveat's value has the wrong form. */
export function checkCaveatValue(caveat: Caveat, permissionName = caveat.type): void {
  const fault = findCaveatFault(caveat);
  if (fault) throw rpcErrors.invalidParams(`The permission "${permissionName}" is malformed: ${fault}.`);
}

export function findCaveatFault({ type, value }: Caveat): string | undefined {
  // Stops at the first issue, so only one fault is described. A valid value has no `issues`, and
  // the result is then `undefined`.
  const { issues } = v.safeParse(caveatSchemas[type as MoxelCaveatType], value, { abortEarly: true });
  return issues && describeIssue(issues[0]);
}
