/*
 * Runs the location code against a local server that plays the package registry, from the
 * detection of a location to the validated Moxel. One world is started for the whole file, and
 * fetchFrom sends each test through detectMoxelLocation and fetchMoxel. The last group needs no
 * server, because a refused location fails before anything is fetched.
 */
import { controlWorld, type LocalWorld, startLocalWorld } from 'local-world';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { detectMoxelLocation } from './detectMoxelLocation';
import { fetchMoxel, getLocalizedMoxelManifest } from './validateFetchedMoxel';

let world: LocalWorld;
beforeAll(async () => {
  world = await startLocalWorld();
});
// The optional call covers a world that failed to start, so that the first error is not followed
// by a second one.
afterAll(() => world?.stop());

const id = 'npm:@nembra/example-moxel';
const fetchFrom = (location: string, versionRange = '*') =>
  fetchMoxel(
    detectMoxelLocation(location, { versionRange, allowLocal: true, packagesUrl: `${world.url}/moxel-packages` }),
  );

it('fetches the newest matching version of a package, and a folder under development', async () => {
  const local = `local:${world.url}/moxel-packages/folders/example`;
  const [newest, first, folder] = await Promise.all([fetchFrom(id), fetchFrom(id, '^1.0.0'), fetchFrom(local)]);
  // Both 1.0.0 and 2.0.0 match "*" and the newest wins, while "^1.0.0" excludes 2.0.0.
  expect([newest, first, folder].map(({ manifest }) => manifest.result.version)).toEqual(['2.0.0', '1.0.0', '1.0.0']);
  expect(new TextDecoder().decode(first.auxiliaryFiles[0]!.value)).toContain('Good day');
  expect(folder.manifest.data.canonicalPath).toBe(`${local}/moxel.manifest.json`);
  const texts = first.localizationFiles.map(({ result }) => result);
  expect(getLocalizedMoxelManifest(first.manifest.result, 'de', texts).proposedName).toBe('Sampler');
});

it.each([
  { scenario: 'changed', error: 'The checksum of the Moxel does not match its files.' },
  { scenario: 'oversized', error: 'The Moxel is larger than 64 MB.' },
  { scenario: 'wrong', error: 'Invalid type' },
])('refuses a package that is $scenario', async ({ scenario, error }) => {
  // The world is shared and the tests run in order, so the successful fetches above are done
  // before the packages are altered.
  await controlWorld(world.url).setScenario('moxel-packages', scenario);
  await expect(fetchFrom(id, '1.0.0')).rejects.toThrow(error);
});

it.each([
  { location: 'local:http://a.test', error: 'Fetching local moxels is disabled.' },
  { location: 'https://a.test', error: 'Fetching moxels through http/https is disabled.' },
  { location: 'ftp://a.test', error: 'Unrecognized "ftp:" moxel location protocol.' },
  { location: 'npm:../secrets', error: 'Invalid Moxel Id' },
])('refuses the location $location', ({ location, error }) => {
  // Without options both local and http locations are refused. The error is thrown synchronously,
  // hence the wrapping function instead of a rejected promise.
  expect(() => detectMoxelLocation(location)).toThrow(error);
});
