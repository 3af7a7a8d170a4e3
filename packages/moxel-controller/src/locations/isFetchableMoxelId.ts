import * as v from 'valibot';
import { isLocalMoxelId } from './LocalLocation';
import { NameStruct } from './schemas';

const PACKAGE_PREFIX = 'npm:';

/** Whether the id is valid for a package or a local folder. A second id for the same package would evade its block. */
export function isFetchableMoxelId(id: string): boolean {
  return id.startsWith(PACKAGE_PREFIX) ? v.is(NameStruct, id.slice(PACKAGE_PREFIX.length)) : isLocalMoxelId(id);
}
