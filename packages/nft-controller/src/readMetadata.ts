import { fetchAndRead } from '@nembra/controller-host';
import { cleanLabel, INVISIBLE_SIGNS, isObject, readDataUri, readIpfsPath } from '@nembra/primitives';
import type { NftMetadata, NftTrait } from './types';

const TIME_LIMIT_MS = 10_000;
/** The maximum length of a document. An embedded picture may take up most of it. */
const LONGEST_DOCUMENT = 1_000_000;
/** The maximum length of a picture that is embedded in the document. */
const LONGEST_MEDIA = 400_000;
const LONGEST_TEXT = 2_000;
const MOST_TRAITS = 50;

export type MetadataAccess = {
  /** With a trailing slash. Undefined while requests to IPFS are not allowed. */
  ipfsGateway: string | undefined;
  /** Whether any requests for media are allowed. */
  isMediaAllowed: boolean;
};

/**
 * Reads the document that an NFT's contract links to. Undefined if it may not be fetched or is unusable; throws if the
 * host does not answer.
 */
export async function readMetadata(
  { tokenURI, tokenId }: { tokenURI: string; tokenId: string },
  access: MetadataAccess,
): Promise<NftMetadata | undefined> {
  // ERC-1155 expects the id as 64 hex digits.
  if (tokenURI.length > LONGEST_DOCUMENT) return undefined;
  const uri = tokenURI.trim().replaceAll('{id}', BigInt(tokenId).toString(16).padStart(64, '0'));
  const text = uri.startsWith('data:') ? readDataUri(uri) : await download(uri, access);
  return text === undefined ? undefined : parseMetadata(text);
}

async function download(uri: string, { ipfsGateway, isMediaAllowed }: MetadataAccess): Promise<string | undefined> {
  const url = toFetchableUrl(uri, ipfsGateway);
  return isMediaAllowed && url ? downloadText(url) : undefined;
}

/** Undefined if the text is too long or the request was refused. */
export async function downloadText(url: string): Promise<string | undefined> {
  return fetchAndRead(url, { timeoutMs: TIME_LIMIT_MS }, async (response) => {
    const declared = Number(response.headers.get('content-length') ?? 0);
    if (!response.ok || declared > LONGEST_DOCUMENT) return undefined;
    const text = await readUpTo(response, LONGEST_DOCUMENT);
    return text;
  });
}

/** Stops reading as soon as the answer is too long, if the platform can read a body in parts. */
async function readUpTo(response: Response, longest: number): Promise<string | undefined> {
  const reader = response.body?.getReader?.();
  if (!reader) {
    const text = await response.text();
    return text.length > longest ? undefined : text;
  }
  const decoder = new TextDecoder();
  let text = '';
  for (;;) {
    const { done, value } = await reader.read();
    if (done) return text + decoder.decode();
    text += decoder.decode(value, { stream: true });
    if (text.length > longest) {
      await reader.cancel();
      return undefined;
    }
  }
}

/**
 * The URL to fetch an NFT's document or media from. Undefined if it is no web or IPFS address, or may not be fetched.
 */
export function toFetchableUrl(uri: string, ipfsGateway: string | undefined): string | undefined {
  const path = readIpfsPath(uri);
  if (path) return ipfsGateway && `${ipfsGateway}${path}`;
  return /^https?:\/\/[^\s/]/i.test(uri) ? uri : undefined;
}

function parseMetadata(text: string): NftMetadata | undefined {
  let document: unknown;
  try {
    document = JSON.parse(text);
  } catch {
    return undefined;
  }
  return isObject(document) ? toMetadata(document) : undefined;
}

/** Reads a document in the usual format. Unusable fields are left out. */
export function toMetadata(document: Record<string, unknown>): NftMetadata {
  const { name, description, image, image_url, image_data, animation_url, background_color, external_url } = document;
  const color = typeof background_color === 'string' ? /^#?([\da-f]{6})$/i.exec(background_color)?.[1] : undefined;
  const attributes = readTraits(document.attributes);
  const fields: NftMetadata = {
    name: readLabel(name),
    description: readText(description),
    image: readMediaUri(image) ?? readMediaUri(image_url) ?? toSvgUri(image_data),
    animation: readMediaUri(animation_url),
    backgroundColor: color,
    externalLink: readLink(external_url),
    ...(attributes.length > 0 && { attributes }),
  };
  return Object.fromEntries(Object.entries(fields).filter(([, value]) => value !== undefined));
}

const readLabel = (value: unknown): string | undefined =>
  typeof value === 'string' || typeof value === 'number'
    ? cleanLabel(String(value).slice(0, 400)) || undefined
    : undefined;

function readText(value: unknown): string | undefined {
  if (typeof value !== 'string') return undefined;
  const lines = value.slice(0, LONGEST_TEXT).split('\n');
  return (
    lines
      .map((line) => line.replace(INVISIBLE_SIGNS, ''))
      .join('\n')
      .trim() || undefined
  );
}

/** Accepts pictures, videos and sounds that can be shown, but no scripts and no files of the phone. */
export function readMediaUri(value: unknown): string | undefined {
  if (typeof value !== 'string') return undefined;
  const uri = value.trim();
  if (/^data:(image|video|audio)\/[\w.+-]+[;,]/i.test(uri)) return uri.length <= LONGEST_MEDIA ? uri : undefined;
  return uri.length <= LONGEST_TEXT && toFetchableUrl(uri, '/') ? uri : undefined;
}

const readLink = (value: unknown): string | undefined =>
  typeof value === 'string' && value.length <= LONGEST_TEXT && /^https:\/\/[^\s/]/i.test(value) ? value : undefined;

/** Some documents contain the SVG itself in a separate field. */
function toSvgUri(value: unknown): string | undefined {
  return typeof value === 'string' && value.trimStart().startsWith('<svg')
    ? readMediaUri(`data:image/svg+xml,${encodeURIComponent(value)}`)
    : undefined;
}

function readTraits(value: unknown): NftTrait[] {
  const entries = Array.isArray(value) ? value.slice(0, MOST_TRAITS) : [];
  return entries.flatMap((entry) => {
    const { trait_type, value: trait } = isObject(entry) ? entry : {};
    const [traitType, text] = [readLabel(trait_type) ?? '', readLabel(trait)];
    return text ? [{ traitType, value: text }] : [];
  });
}
