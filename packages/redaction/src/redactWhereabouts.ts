import type { Json } from '@nembra/primitives';

const URL_PATTERN = /\b[a-z][a-z\d+.-]*:\/\/[^\s"'<>]+/gi;

const ADDRESS_PATTERNS: readonly RegExp[] = [
  // Includes transaction hashes, which lead to the sender.
  /(?:0x)?[0-9a-f]{40,}/gi,
  /\bbc1[02-9ac-hj-np-z]{11,}\b/gi,
  /\bG[A-Z2-7]{55}\b/g,
  // Solana, Tron and older Bitcoin addresses. They must contain a digit, so that long function names stay.
  /\b(?=[a-z]*\d)[1-9a-z]{33,44}\b/gi,
];

/** Removes URLs from a text: a node's URL may contain a key, and a site's URL shows where the user has been. */
export function redactUrls(text: string): string {
  return text.replace(URL_PATTERN, '[url]');
}

/** Removes account addresses from a text: an address reveals everything that its owner holds. */
export function redactAddresses(text: string): string {
  return ADDRESS_PATTERNS.reduce((clean, pattern) => clean.replace(pattern, '[address]'), text);
}

/** Returns a copy without URLs and addresses, both in values and in property names. */
export function redactWhereabouts(value: Json): Json {
  if (typeof value === 'string') return redactBoth(value);
  if (Array.isArray(value)) return value.map(redactWhereabouts);
  if (typeof value !== 'object' || value === null) return value;
  return Object.fromEntries(Object.entries(value).map(([name, entry]) => [redactBoth(name), redactWhereabouts(entry)]));
}

function redactBoth(text: string): string {
  return redactAddresses(redactUrls(text));
}
