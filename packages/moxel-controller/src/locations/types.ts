import type { FetchFunction } from '@nembra/controller-host';
import type { LocalizationFile, MoxelManifest } from '@nembra/moxel-utils';

export type MoxelFile<Result = undefined> = {
  /** The path inside the package. */
  path: string;
  value: Uint8Array;
  size: number;
  data: { canonicalPath: string };
  /** The parsed content of a JSON file. */
  result: Result;
};

export type FetchedMoxel = {
  manifest: MoxelFile<MoxelManifest>;
  sourceCode: MoxelFile;
  svgIcon?: MoxelFile;
  auxiliaryFiles: MoxelFile[];
  localizationFiles: MoxelFile<LocalizationFile>[];
};

/** The source of a Moxel's files. */
export type MoxelLocation = {
  manifest(): Promise<MoxelFile<MoxelManifest>>;
  fetch(path: string): Promise<MoxelFile>;
  /** Fetch and install the Moxel again on every request. */
  readonly shouldAlwaysReload: boolean;
};

export type LocationOptions = {
  versionRange?: string;
  fetch?: FetchFunction;
  allowLocal?: boolean;
  allowHttp?: boolean;
  packagesUrl?: string;
  fetchOptions?: RequestInit;
};
