/*
 * Builds Moxels on demand and serves them in two ways: as single files from a folder, and as npm
 * archives that a version list points to. Builds and archives are kept as promises in two maps
 * shared by all scenarios, so each is made once. The spoiled scenarios work on copies between
 * building and packing, which leaves the shared builds whole.
 */
import type { Surroundings } from '../../createSurroundings';
import { type BuiltMoxel, buildMoxel } from '../../moxels/buildMoxel';
import { type Backend, notFound } from '../backend';
import { endpoints } from '../route';
import { packMoxel } from './packMoxel';

const PUBLISHED = [
  { folder: 'example', name: '@nembra/example-moxel', versions: ['1.0.0', '2.0.0'] },
  { folder: 'keeper', name: '@nembra/keeper-moxel', versions: ['1.0.0'] },
  { folder: 'hostile', name: '@nembra/hostile-moxel', versions: ['1.0.0'] },
  { folder: 'message-signing', name: '@nembra/message-signing-moxel', versions: ['1.0.0'] },
];

/**
 * A package registry for the Moxels in `moxels/`; also serves their folders for "local:" ids. `changed` alters one
 * byte of the code, so that the checksum fails; `oversized` unpacks to more than the wallet accepts.
 */
export function createMoxelPackages(world: Surroundings) {
  const built = new Map<string, Promise<BuiltMoxel>>();
  const archives = new Map<string, Promise<Uint8Array>>();
  // Stores the promise before it settles, so requests that arrive together wait for the same
  // build.
  const once = <Value>(known: Map<string, Promise<Value>>, key: string, make: () => Promise<Value>) => {
    const value = known.get(key) ?? make();
    known.set(key, value);
    return value;
  };
  // Writes the wanted version into the manifest, which lets one source folder stand for several
  // published versions.
  const getMoxel = (folder: string, version: string) =>
    once(built, `${folder}@${version}`, () => buildMoxel(folder, (manifest) => ({ ...manifest, version })));

  // Each `spoil` needs a `scenario` name of its own: the name is part of the archive's key, and a
  // shared one would serve whichever archive was packed first.
  const serve = (
    spoil: (files: Record<string, Uint8Array>, main: string) => void = () => undefined,
    scenario = 'normal',
  ) =>
    endpoints({
      'GET /folders/:folder/.*': async ({ path, values: [folder] }) => {
        const known = PUBLISHED.find((one) => one.folder === folder);
        // For `/folders/example/files/a.js` the first three parts are dropped, which leaves
        // `files/a.js` as the key. The file comes from the build, not from a path on disk.
        const file = known && (await getMoxel(known.folder, '1.0.0')).files[path.split('/').slice(3).join('/')];
        return file ? { body: Buffer.from(file) } : notFound;
      },
      'GET /archives/:folder/:version': async ({ values: [folder, version] }) => {
        const known = PUBLISHED.find((one) => one.folder === folder && one.versions.includes(version!));
        if (!known) return notFound;
        const archive = await once(archives, `${folder}@${version} ${scenario}`, async () => {
          const { files, manifest } = await getMoxel(known.folder, version!);
          // The build is cached, so `spoil` gets its own record to change.
          const packed = { ...files };
          spoil(packed, manifest.source.main);
          return packMoxel(packed);
        });
        return { body: Buffer.from(archive) };
      },
      'GET /:name': ({ values: [name] }) => {
        const known = PUBLISHED.find((one) => one.name === name);
        if (!known) return notFound;
        const versions = known.versions.map((version) => [
          version,
          { name, version, dist: { tarball: `archives/${known.folder}/${version}` } },
        ]);
        return { body: { name, versions: Object.fromEntries(versions) } };
      },
    });

  return {
    scenarios: {
      normal: serve(),
      changed: serve((files, main) => {
        // That record still shares its byte arrays with the build, so the bytes are copied too
        // before one is changed.
        const code = Uint8Array.from(files[main]!);
        // Flips the lowest bit of the last byte but one; the length stays the same.
        code[code.length - 2]! ^= 1;
        files[main] = code;
      }, 'changed'),
      oversized: serve((files) => {
        // Zeros compress well, so the archive itself stays small and the size shows only on
        // unpacking.
        files['files/zeros.bin'] = new Uint8Array(65_000_000);
      }, 'oversized'),
      empty: () => notFound,
      wrong: () => ({ body: { versions: 7 } }),
    },
    getMoxel,
    published: PUBLISHED,
    notes: () => ({ 'A Moxel under development': `local:${world.worldUrl}/moxel-packages/folders/example` }),
  } satisfies Backend;
}
