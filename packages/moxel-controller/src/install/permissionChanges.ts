/*
 * Checks the permissions a Moxel asks for and works out what an update changes. The change is
 * computed in two stages: the wanted permissions are first merged with those old dynamic ones that
 * may stay, and the result is then compared with the current set in both directions. Two
 * permissions count as the same only if name and caveats agree. The functions return new objects
 * and leave their arguments unmodified.
 */
import { assert, handlerEndowments, MoxelEndowments } from '@nembra/moxel-utils';
import type { Permissions, RequestedPermissions } from '@nembra/permission-controller';
import { isEqualJson } from '@nembra/primitives';

/** A Moxel with only these permissions may be installed without being verified by the registry. */
export const ALLOWED_PERMISSIONS: readonly string[] = Object.freeze([
  'moxel_dialog',
  'moxel_manageState',
  'moxel_notify',
  'moxel_getLocale',
  MoxelEndowments.Cronjob,
  MoxelEndowments.HomePage,
  MoxelEndowments.LifecycleHooks,
  MoxelEndowments.EthereumProvider,
  MoxelEndowments.TransactionInsight,
  MoxelEndowments.SignatureInsight,
]);

/** A permission that a Moxel received without asking is revoked when none of these permissions is left. */
export const DYNAMIC_PERMISSION_DEPENDENCIES: Readonly<Record<string, readonly string[]>> = Object.freeze({
  'endowment:caip25': [MoxelEndowments.EthereumProvider],
});

export function validateMoxelPermissions(
  permissions: RequestedPermissions,
  excludedPermissionMessages: Readonly<Record<string, string>>,
): void {
  const names = Object.keys(permissions);
  // Duplicates and null entries are dropped, so the error message lists each usable name once.
  const endowments = [...new Set(Object.values(handlerEndowments))].filter((name) => name !== null);
  assert(
    endowments.some((name) => names.includes(name)),
    `A moxel must request at least one of the following permissions: ${endowments.join(', ')}.`,
  );
  // An own-property check keeps a name such as `constructor` from matching something inherited.
  const messages = names.filter((name) => Object.hasOwn(excludedPermissionMessages, name));
  assert(
    messages.length === 0,
    `One or more permissions are not allowed:\n${messages.map((name) => excludedPermissionMessages[name]).join('\n')}`,
  );
}

export type PermissionsChange = {
  newPermissions: RequestedPermissions;
  unusedPermissions: Permissions;
  approvedPermissions: Permissions;
};

/** The permissions that an update has to request, revoke and keep. */
export function calculatePermissionsChange(
  current: Permissions,
  wanted: RequestedPermissions,
  dynamicPermissionNames: readonly string[],
): PermissionsChange {
  const desired = getDesiredPermissions(current, wanted, dynamicPermissionNames);
  // With current {a, b}, wanted {b, c} and no dynamic names, c is new, a is unused and b is
  // approved. If the caveats of b differ, b is both new and unused, and so not approved.
  const unusedPermissions = permissionsDiff(current, desired);
  return {
    newPermissions: permissionsDiff(desired, current),
    unusedPermissions,
    approvedPermissions: permissionsDiff(current, unusedPermissions),
  };
}

export function getDesiredPermissions(
  old: RequestedPermissions,
  wanted: RequestedPermissions,
  dynamicPermissionNames: readonly string[],
): RequestedPermissions {
  // A dynamic permission without listed dependencies stays; `endowment:caip25` stays only while
  // the update still wants the Ethereum provider endowment.
  const kept = Object.entries(old).filter(([name]) => {
    const needed = DYNAMIC_PERMISSION_DEPENDENCIES[name];
    return dynamicPermissionNames.includes(name) && (!needed || needed.some((one) => Object.hasOwn(wanted, one)));
  });
  // Wanted entries come last, so their caveats replace those of a kept permission with the same
  // name.
  return { ...Object.fromEntries(kept), ...wanted };
}

/** The permissions of `from` that `to` lacks or has with other caveats. */
function permissionsDiff<Held extends RequestedPermissions>(from: Held, to: RequestedPermissions): Held {
  const isSame = (name: string) => Object.hasOwn(to, name) && isEqualJson(caveatsOf(from[name]), caveatsOf(to[name]));
  return Object.fromEntries(Object.entries(from).filter(([name]) => !isSame(name))) as Held;
}

/**
 * Absent or null caveats become an empty object, and so equal an empty list.
 */
const caveatsOf = (permission: RequestedPermissions[string] | undefined) =>
  Object.fromEntries((permission?.caveats ?? []).map(({ type, value }) => [type, value]));
