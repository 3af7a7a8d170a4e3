import type { MoxelCaveatType } from '@nembra/moxel-utils';
import type { Caveat } from '@nembra/permission-controller';
import { rpcErrors } from '@nembra/primitives';
import * as v from 'valibot';
import { caveatSchemas } from './permissionValues';

/** Fails for a caveat whose value does not have its form. */
export function checkCaveatValue({ type, value }: Caveat, permissionName = type): void {
  const { issues } = v.safeParse(caveatSchemas[type as MoxelCaveatType], value, { abortEarly: true });
  if (!issues) return;
  const path = v.getDotPath(issues[0]);
  const reason = `${path ? `${path}: ` : ''}${issues[0].message}`;
  throw rpcErrors.invalidParams(`The permission "${permissionName}" is malformed: ${reason}.`);
}
