/*
 * Describes the JSON that comes with a Moxel: its manifest, its localisation files and the
 * package.json around it. The small schemas at the top hold the rules for versions, paths, texts
 * and origins, and the manifest schema is put together from them. Most limits bound the size, so
 * that a huge or deeply nested manifest is refused early.
 */
import { type LocalizationFile, type MoxelManifest, WALLET_MOXEL_PERMISSION_KEY } from '@nembra/moxel-utils';
import { valid } from 'semver';
import * as v from 'valibot';
import { normalizeRelative } from './files';

/** Deep enough for any permission, and small enough to compare quickly. */
const DEEPEST = 32;
/**
 * Objects may be nested 32 levels deep: the outermost has depth 0, and one at depth 32 is refused
 * even when it is empty. The recursion therefore ends at a fixed depth, whatever the input.
 */
const isShallow = (value: unknown, depth = 0): boolean =>
  typeof value !== 'object' ||
  value === null ||
  (depth < DEEPEST && Object.values(value).every((inner) => isShallow(inner, depth + 1)));

/**
 * Only the normal form passes: "v1.0.0" is refused because valid() turns it into "1.0.0", and for
 * a text that is no version it returns null.
 */
const VersionSchema = v.pipe(
  v.string(),
  v.maxLength(64),
  v.check((text) => valid(text) === text, 'no semantic version'),
);
/**
 * A path must already be in its normal form, so each file has one spelling. The search for
 * duplicates in pathsOf compares plain strings and relies on this.
 */
const PathSchema = v.pipe(
  v.string(),
  v.maxLength(256),
  v.check((path) => {
    try {
      return normalizeRelative(path) === path;
    } catch {
      // A path that cannot be normalised becomes an ordinary validation issue instead of an
      // exception out of the parser.
      return false;
    }
  }, 'no path inside the package'),
);
/** Refuses duplicate paths: a thousand copies of a file would fill the memory before the user has approved anything. */
const pathsOf = (most: number) =>
  v.pipe(
    v.array(PathSchema),
    v.maxLength(most),
    v.check((paths) => new Set(paths).size === paths.length, 'a file is named twice'),
  );
/**
 * Trimming comes before the length checks, so a text of spaces counts as empty and is refused.
 */
const textOf = (longest: number) => v.pipe(v.string(), v.trim(), v.minLength(1), v.maxLength(longest));
const JsonObjectSchema = v.record(v.string(), v.unknown());
const SettingSchema = v.union([JsonObjectSchema, v.array(v.unknown())]);

const MOST_CONNECTIONS = 20;
const isOrigin = (text: string) => {
  try {
    return new URL(text).origin === text;
  } catch {
    return false;
  }
};

/** A permission may occur only once, and "wallet_moxel" must name existing Moxels when it is used. */
export const MoxelManifestSchema = v.strictObject({
  version: VersionSchema,
  proposedName: textOf(214),
  description: textOf(280),
  platformVersion: v.optional(VersionSchema),
  source: v.strictObject({
    shasum: v.pipe(v.string(), v.length(44)),
    main: PathSchema,
    icon: v.optional(v.pipe(PathSchema, v.endsWith('.svg'))),
    files: v.optional(pathsOf(1_000)),
    locales: v.optional(pathsOf(200)),
  }),
  initialPermissions: v.pipe(
    v.record(v.pipe(v.string(), v.maxLength(100)), SettingSchema),
    v.check((value) => isShallow(value), 'too deep'),
    v.check(
      (value) => Object.keys(value[WALLET_MOXEL_PERMISSION_KEY] ?? {}).every((id) => /^(npm|local):/.test(id)),
      'no Moxel ids',
    ),
  ),
  initialConnections: v.optional(
    v.pipe(
      v.record(v.pipe(v.string(), v.maxLength(300), v.check(isOrigin, 'no origin')), JsonObjectSchema),
      // The user has to read all of them.
      v.check((value) => Object.keys(value).length <= MOST_CONNECTIONS, 'too many sites'),
    ),
  ),
}) as unknown as v.GenericSchema<unknown, MoxelManifest>;

/**
 * Accepts locales such as "de", "pt-BR" or "zh_Hant_TW". Unknown keys beside locale and messages
 * are refused, but a single message may carry further fields.
 */
export const LocalizationFileSchema: v.GenericSchema<unknown, LocalizationFile> = v.strictObject({
  locale: v.pipe(v.string(), v.regex(/^[a-z]{2,3}([-_][A-Za-z0-9]{2,8})*$/)),
  messages: v.record(v.string(), v.object({ message: v.pipe(v.string(), v.maxLength(2_000)) })),
});

const NAME = /^(?:@[*\-~0-9a-z][*\-~0-9a-z._]*\/)?[-~0-9a-z][-~0-9a-z._]*$/;
export const NameStruct = v.pipe(v.string(), v.minLength(1), v.maxLength(214), v.regex(NAME, 'Moxel Name'));

/**
 * Loose, unlike the manifest, because a package.json normally has many more fields than these.
 */
export const NpmMoxelPackageJsonStruct = v.looseObject({
  version: VersionSchema,
  name: NameStruct,
  main: v.optional(v.pipe(v.string(), v.minLength(1))),
  repository: v.optional(
    v.object({ type: v.pipe(v.string(), v.minLength(1)), url: v.pipe(v.string(), v.minLength(1)) }),
  ),
});
