import { readFile } from 'node:fs/promises';
import { fileURLToPath } from 'node:url';
import { getMoxelChecksum } from '@nembra/moxel-controller';
import type { LocalizationFile, MoxelManifest } from '@nembra/moxel-utils';
import { build, type Plugin } from 'esbuild';

/** A packed Moxel: its files by path, and a manifest with their checksum. */
export type BuiltMoxel = {
  /** "npm:" and the package's name. */
  moxelId: string;
  manifest: MoxelManifest;
  sourceCode: string;
  svgIcon?: string;
  localizationFiles: LocalizationFile[];
  files: Record<string, Uint8Array>;
};

/** Lets the bundler leave out the parts of the repository's packages that a Moxel doesn't use. */
const ownPackages: Plugin = {
  name: 'own-packages',
  setup({ onResolve, resolve }) {
    onResolve({ filter: /^@nembra\// }, async ({ path, pluginData, ...place }) => {
      if (pluginData === 'resolved') return undefined;
      const { path: file } = await resolve(path, { ...place, pluginData: 'resolved' });
      return { path: file, sideEffects: false };
    });
  },
};

/** Builds a Moxel from the folder `moxels`. `change` can alter its manifest, for example the version. */
export async function buildMoxel(
  name: string,
  change: (manifest: MoxelManifest) => MoxelManifest = (manifest) => manifest,
): Promise<BuiltMoxel> {
  const pathOf = (path: string) => fileURLToPath(new URL(`../../moxels/${name}/${path}`, import.meta.url));
  const readJson = async (path: string) => JSON.parse(await readFile(pathOf(path), 'utf8'));
  const changed = change(await readJson('moxel.manifest.json'));
  // Permissions that a later version requests in addition.
  const additions = await readJson('versions.json').catch(() => ({}));
  const initialPermissions = { ...changed.initialPermissions, ...additions[changed.version] };
  const manifest: MoxelManifest = { ...changed, initialPermissions };
  const { main, icon, files = [], locales = [] } = manifest.source;
  const { outputFiles } = await build({
    entryPoints: [pathOf('src/index.ts')],
    bundle: true,
    write: false,
    minify: true,
    format: 'cjs',
    platform: 'browser',
    target: 'es2022',
    plugins: [ownPackages],
    define: { MOXEL_VERSION: JSON.stringify(manifest.version) },
  });
  const read = async (path: string) => ({ path, value: new Uint8Array(await readFile(pathOf(path))) });
  const sourceCode = { path: main, value: outputFiles[0]!.contents };
  const svgIcon = icon === undefined ? undefined : await read(icon);
  const auxiliaryFiles = await Promise.all(files.map(read));
  const localizationFiles = await Promise.all(locales.map(read));
  const shasum = await getMoxelChecksum({
    manifest: { path: 'moxel.manifest.json', result: manifest },
    sourceCode,
    svgIcon,
    auxiliaryFiles,
    localizationFiles,
  });
  const built = { ...manifest, source: { ...manifest.source, shasum } };
  const packageJson = { ...(await readJson('package.json')), version: manifest.version };
  const toBytes = (json: object) => new TextEncoder().encode(`${JSON.stringify(json, undefined, 2)}\n`);
  const others = [sourceCode, ...(svgIcon ? [svgIcon] : []), ...auxiliaryFiles, ...localizationFiles];
  const decode = (value: Uint8Array) => new TextDecoder().decode(value);
  return {
    moxelId: `npm:${packageJson.name}`,
    manifest: built,
    sourceCode: decode(sourceCode.value),
    svgIcon: svgIcon && decode(svgIcon.value),
    localizationFiles: localizationFiles.map(({ value }) => JSON.parse(decode(value))),
    files: {
      'package.json': toBytes(packageJson),
      'moxel.manifest.json': toBytes(built),
      ...Object.fromEntries(others.map(({ path, value }) => [path, value])),
    },
  };
}
