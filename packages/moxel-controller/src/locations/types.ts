import type { FetchFunction } from '@nembra/controller-host';
import type { LocalizationFile, MoxelManifest } from '@nembra/moxel-utils';

export type MoxelFile<Result = undefined> = {
  /** Inside the package. */
  path: string;
  value: Uint8Array;
  size: number;
  data: { canonicalPath: string };
  /** Of a file that has been read as JSON. */
  result: Result;
};

export type FetchedMoxel = {
  manifest: MoxelFile<MoxelManifest>;
  sourceCode: MoxelFile;
  svgIcon?: MoxelFile;
  auxiliaryFiles: MoxelFile[];
  localizationFiles: MoxelFile<LocalizationFile>[];
};

/** Where the files of one Moxel come from. */
export type MoxelLocation = {
  manifest(): Promise<MoxelFile<MoxelManifest>>;
  fetch(path: string): Promise<MoxelFile>;
  /** An installed copy is fetched and installed anew on every request. */
  readonly shouldAlwaysReload: boolean;
};

export type LocationOptions = {
  versionRange?: string;
  fetch?: FetchFunction;
  allowLocal?: boolean;
  allowHttp?: boolean;
  /** Where packages are kept. */
  packagesUrl?: string;
  fetchOptions?: RequestInit;
};
