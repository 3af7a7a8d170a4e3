import type { MoxelRecord } from '@nembra/moxel-utils';
import { sha256 } from '@noble/hashes/sha2';
import { bytesToHex } from '@noble/hashes/utils';
import type { MoxelControllerMessenger, PreinstalledMoxel, StoredFiles } from '../types';

const OWNER = 'MoxelController';

/**
 * Stores the code, icon and static files of installed Moxels. Files are stored by the checksum of their version, so
 * that an update does not overwrite the files that still run.
 */
export class MoxelFiles {
  constructor(
    private readonly messenger: MoxelControllerMessenger,
    private readonly preinstalledMoxels: readonly PreinstalledMoxel[],
  ) {}

  async read(moxel: MoxelRecord): Promise<StoredFiles> {
    const shipped = this.#findShipped(moxel);
    if (shipped) return shipped.loadFiles();
    const text = await this.messenger.call('StorageService:getItem', OWNER, keyOf(moxel));
    if (text === undefined) throw new Error(`The code of Moxel "${moxel.id}" is missing.`);
    return JSON.parse(text);
  }

  async write(moxel: MoxelRecord, files: StoredFiles): Promise<void> {
    await this.messenger.call('StorageService:setItem', OWNER, keyOf(moxel), JSON.stringify(files));
  }

  async remove(moxel: MoxelRecord): Promise<void> {
    if (!this.#findShipped(moxel)) await this.messenger.call('StorageService:removeItem', OWNER, keyOf(moxel));
  }

  #findShipped({ id, manifest }: MoxelRecord): PreinstalledMoxel | undefined {
    const { shasum } = manifest.source;
    return this.preinstalledMoxels.find((own) => own.moxelId === id && own.manifest.source.shasum === shasum);
  }
}

/** A file name for the Moxel's version, since an id can contain characters that file names cannot. */
function keyOf({ id, manifest }: MoxelRecord): string {
  return bytesToHex(sha256(`${id} ${manifest.source.shasum}`));
}
