/*
 * Picks the location class by URL protocol and refuses web and local sources unless the options
 * allow them.
 */
import { HttpLocation } from './HttpLocation';
import { LocalLocation } from './LocalLocation';
import { NpmLocation } from './NpmLocation';
import type { LocationOptions, MoxelLocation } from './types';

/** Creates the location of a Moxel for the prefix of its id. */
export function detectMoxelLocation(location: string | URL, options: LocationOptions = {}): MoxelLocation {
  const { allowHttp = false, allowLocal = false } = options;
  const url = new URL(location);
  switch (url.protocol) {
    case 'npm:':
      return new NpmLocation(url, options);
    // An id such as `local:http:` plus a host has the protocol `local:`, so `allowLocal` alone
    // decides here and `allowHttp` is not consulted.
    case 'local:':
      if (!allowLocal) throw new TypeError('Fetching local moxels is disabled.');
      return new LocalLocation(url, options);
    case 'http:':
    case 'https:':
      if (!allowHttp) throw new TypeError('Fetching moxels through http/https is disabled.');
      return new HttpLocation(url, options);
    default:
      throw new TypeError(`Unrecognized "${url.protocol}" moxel location protocol.`);
  }
}
