/*
 * Turns a location into a complete Moxel whose files have been checked against its manifest, and
 * translates the manifest's texts for display. fetchMoxel starts from the manifest, loads the
 * files it names and hands the result to validateFetchedMoxel, which compares the checksum and
 * then looks at code, translations and icon. Placeholders such as "{{ name }}" link the two
 * halves: validation demands a message for each one, and getLocalizedMoxelManifest later puts the
 * messages in.
 */
import { assert, type LocalizationFile, type MoxelManifest } from '@nembra/moxel-utils';
import { tryParseJson } from '@nembra/primitives';
import * as v from 'valibot';
import { createFile, MAX_FILE_SIZE, validateAuxiliaryFiles } from './files';
import { getMoxelChecksum } from './getMoxelChecksum';
import { LocalizationFileSchema, MoxelManifestSchema } from './schemas';
import type { FetchedMoxel, MoxelFile, MoxelLocation } from './types';

/**
 * In bytes and exclusive: an icon of exactly 100,000 is refused.
 */
const LARGEST_ICON = 100_000;

/** Fetches the files that the manifest names, and validates all of them. */
export async function fetchMoxel(location: MoxelLocation): Promise<FetchedMoxel> {
  // Has to come first, since it names the paths of all other files.
  const manifest = await location.manifest();
  const { main, icon, files = [], locales = [] } = manifest.result.source;
  // Promise.all keeps the order of the paths in the manifest, whichever file arrives first. The
  // checksum covers that order, so collecting files as they arrive would make it vary.
  const moxel: FetchedMoxel = {
    manifest,
    sourceCode: await location.fetch(main),
    svgIcon: icon === undefined ? undefined : await location.fetch(icon),
    auxiliaryFiles: await Promise.all(files.map((path) => location.fetch(path))),
    localizationFiles: (await Promise.all(locales.map((path) => location.fetch(path)))).map((file) => ({
      ...file,
      result: tryParseJson(new TextDecoder().decode(file.value)) as LocalizationFile,
    })),
  };
  validateAuxiliaryFiles(moxel.auxiliaryFiles);
  await validateFetchedMoxel(moxel);
  return moxel;
}

/** Throws at the first failed check. */
export async function validateFetchedMoxel(moxel: FetchedMoxel): Promise<void> {
  const { manifest, sourceCode, svgIcon, localizationFiles } = moxel;
  // Repeated even after readManifest, because this function is exported and may get a Moxel that
  // was put together elsewhere. The lines below rely on the shape it proves.
  checkManifest(manifest.result);
  const isWhole = manifest.result.source.shasum === (await getMoxelChecksum(moxel));
  assert(isWhole, 'The checksum of the Moxel does not match its files.');
  assert(sourceCode.size < MAX_FILE_SIZE, 'The code of the Moxel is too large.');
  // Takes the localisation results as parsed but unproven JSON; their shape is first checked here.
  validateLocalizations(manifest.result, localizationFiles);
  if (svgIcon) validateIcon(svgIcon);
}

/**
 * The result is the parsed JSON itself, not the output of the schema, so the checksum is later
 * computed from what the package really contains.
 */
export function readManifest(path: string, value: Uint8Array, canonicalPath: string): MoxelFile<MoxelManifest> {
  const result = tryParseJson(new TextDecoder().decode(value));
  checkManifest(result);
  return { ...createFile(path, value, canonicalPath), result };
}

function checkManifest(manifest: unknown): asserts manifest is MoxelManifest {
  const { issues } = v.safeParse(MoxelManifestSchema, manifest);
  // Only the first issue is reported, with its dotted path, or "it" when the issue concerns the
  // manifest as a whole.
  const [issue] = issues ?? [];
  assert(
    !issue,
    `The manifest of the Moxel is not valid: ${issue && (v.getDotPath(issue) ?? 'it')}: ${issue?.message}`,
  );
}

/** Every placeholder of the manifest must have a translation in each localisation file. */
function validateLocalizations(manifest: MoxelManifest, files: readonly MoxelFile<LocalizationFile>[]): void {
  // A name "{{ title }}" gives the key "title". Without any placeholder no localisation file is
  // needed, but those that are present are still validated.
  const keys = [manifest.proposedName, manifest.description].flatMap(keysIn);
  assert(keys.length === 0 || files.length > 0, 'The manifest names texts, and no file with them.');
  for (const { path, result } of files) {
    assert(v.is(LocalizationFileSchema, result), `"${path}" is no valid localisation file.`);
    // Looks at own properties only, so a placeholder "constructor" is not satisfied by what every
    // object inherits.
    const missing = keys.find((key) => !Object.hasOwn(result.messages, key));
    assert(missing === undefined, `"${path}" lacks the text "${missing}".`);
  }
}

function validateIcon({ value, size }: MoxelFile): void {
  assert(size < LARGEST_ICON, 'The icon of the Moxel is too large.');
  // The patterns below work on the raw text, so a forbidden piece is refused wherever it stands,
  // even inside a comment of the picture.
  const text = new TextDecoder().decode(value);
  assert(/^\s*(<\?xml[^>]*>\s*)?(<!--[^>]*-->\s*)?<svg[\s>]/.test(text), 'The icon of the Moxel is no SVG picture.');
  assert(
    !/<script|<foreignObject|\son[a-z]+\s*=|javascript:|<!ENTITY/i.test(text),
    'The icon of the Moxel holds code.',
  );
}

/**
 * The global flag is required by matchAll and makes replace handle every occurrence. Validation
 * and translation share the pattern, so they agree on what a placeholder is.
 */
const PLACEHOLDER = /\{\{ ?([\w.-]{1,100}) ?\}\}/g;
const keysIn = (text: string) => [...text.matchAll(PLACEHOLDER)].map(([, key]) => key!);

/**
 * The manifest with translated texts: in the requested language, its main language, English, or the first one
 * available.
 */
export function getLocalizedMoxelManifest(
  manifest: MoxelManifest,
  locale: string,
  files: readonly LocalizationFile[],
): MoxelManifest {
  const inLanguage = (language: string | undefined) => files.find((file) => file.locale === language);
  // For "de-AT" this tries "de-AT", then "de", then "en", then the first file; without files the
  // manifest is returned as it is.
  const file = inLanguage(locale) ?? inLanguage(locale.split(/[-_]/)[0]) ?? inLanguage('en') ?? files[0];
  if (!file) return manifest;
  // A replacer function inserts the message literally, whereas a replacement string would
  // interpret "$&" and the like. An unknown placeholder stays visible.
  const write = (text: string) =>
    text.replace(PLACEHOLDER, (whole, key: string) =>
      Object.hasOwn(file.messages, key) ? file.messages[key]!.message : whole,
    );
  // Returns a copy, so the manifest that the checksum belongs to keeps its placeholders.
  return { ...manifest, proposedName: write(manifest.proposedName), description: write(manifest.description) };
}
