/*
 * Takes the runnable Moxels in the order received, looks up the permissions of each by its id, and
 * pairs it with the named permission. A Moxel with no permissions, or without this one, yields an
 * empty list, which flatMap drops.
 */
import type { Messenger } from '@nembra/controller-host';
import type { MoxelControllerActions, MoxelRecord } from '@nembra/moxel-utils';
import type { Permission, PermissionControllerActions } from '@nembra/permission-controller';

type Reader = Pick<Messenger<string, MoxelControllerActions | PermissionControllerActions>, 'call'>;

export type PermittedMoxel = { moxel: MoxelRecord; permission: Permission };

/** The Moxels that can run and have a permission, each with that permission. */
export function getMoxelsWithPermission(messenger: Reader, name: string): PermittedMoxel[] {
  return messenger.call('MoxelController:getRunnableMoxels').flatMap((moxel) => {
    const permissions = messenger.call('PermissionController:getPermissions', moxel.id);
    const permission = permissions?.[name];
    return permission ? { moxel, permission } : [];
  });
}
