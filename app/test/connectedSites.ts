import { isMoxelId } from '@nembra/moxel-utils';
import { EngineHolder } from '~/core/Engine/holder';

/** Everybody who holds a permission, without the Moxels that ship with the app. */
export const connectedSites = (): string[] =>
  EngineHolder.context.PermissionController.getSubjectNames().filter((name) => !isMoxelId(name));
