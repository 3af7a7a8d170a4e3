import { isObject, usableEntries } from '@nembra/primitives';
import * as v from 'valibot';
import type { HttpClient } from './http';
import { parseAnswer } from './schemas';
import type { Provider } from './types';

export const trimUrl = (url: string) => url.replace(/\/$/, '');

/** Throws when one of the named values is missing. */
export function checkParameters(values: Record<string, unknown>): void {
  const missing = Object.keys(values).filter((name) => values[name] === undefined || values[name] === null);
  if (missing.length > 0) throw new TypeError(`The on-ramp service needs ${missing.join(', ')}`);
}

/** Reads a list of records without the malformed ones, and returns a map by their ids in the same order. */
export async function downloadAsMap<Entry extends { id: string }>(
  client: HttpClient,
  url: string,
  schema: v.GenericSchema<unknown, Entry>,
): Promise<Map<string, Entry>> {
  const { data } = await client.request({ url });
  return toMap(parseAnswer(usableEntries(schema), data));
}

export const toMap = <Entry extends { id: string }>(entries: readonly Entry[]): Map<string, Entry> =>
  new Map(entries.map((entry) => [entry.id, entry]));

/** The code of the user's region; empty when the service does not know it. */
export async function getGeoLocation(client: HttpClient, url: string): Promise<string> {
  const { data } = await client.request({ url });
  return typeof data === 'string' ? data.trim() : parseAnswer(v.object({ id: v.string() }), data).id;
}

/** Adds the service's URL to the paths in a provider's record. */
export function setProviderAbsoluteUrls<Entry extends Provider | undefined>(
  regionsUrl: string,
  provider: Entry,
): Entry {
  if (!provider) return provider;
  const toAbsolute = (value: unknown): unknown =>
    typeof value === 'string' && value.startsWith('/') ? `${trimUrl(regionsUrl)}${value}` : value;
  const logos = isObject(provider.logos)
    ? Object.fromEntries(Object.entries(provider.logos).map(([name, value]) => [name, toAbsolute(value)]))
    : provider.logos;
  const links = provider.links?.map((link) => ({ ...link, url: toAbsolute(link.url) as string }));
  return { ...provider, ...(logos && { logos }), ...(links && { links }) };
}

/** Returns "usd" for "/currencies/fiat/usd", for example. */
export const lastSegment = (id: string) => id.slice(id.lastIndexOf('/') + 1);

/** Uses secure random numbers without a bias: with a predictable order id, an attacker could read the order. */
export function generateRandomString(alphabet: string, length: number): string {
  const limit = 256 - (256 % alphabet.length);
  let text = '';
  while (text.length < length) {
    for (const byte of crypto.getRandomValues(new Uint8Array(length))) {
      if (byte < limit && text.length < length) text += alphabet[byte % alphabet.length];
    }
  }
  return text;
}
