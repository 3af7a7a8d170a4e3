import * as v from 'valibot';
import { isLocalMoxelId } from './LocalLocation';
import { NameStruct } from './schemas';

const PACKAGE_PREFIX = 'npm:';

/** Whether a Moxel can be fetched under this id. Under a second id for the same package it would get past its block. */
export function isFetchableMoxelId(id: string): boolean {
  return id.startsWith(PACKAGE_PREFIX) ? v.is(NameStruct, id.slice(PACKAGE_PREFIX.length)) : isLocalMoxelId(id);
}
