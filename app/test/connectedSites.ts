import { isMoxelId } from '@nembra/moxel-utils';
import { EngineHolder } from '~/core/Engine/holder';

/** All subjects that have permissions, except Moxels. */
export const connectedSites = (): string[] =>
  EngineHolder.context.PermissionController.getSubjectNames().filter((name) => !isMoxelId(name));
