import type { Json } from '@nembra/primitives';

const URL_PATTERN = /\b[a-z][a-z\d+.-]*:\/\/[^\s"'<>]+/gi;

const ADDRESS_PATTERNS: readonly RegExp[] = [
  // Also the hash of a transaction, which leads to its sender.
  /(?:0x)?[0-9a-f]{40,}/gi,
  /\bbc1[02-9ac-hj-np-z]{11,}\b/gi,
  /\bG[A-Z2-7]{55}\b/g,
  // Solana, Tron and older Bitcoin addresses. The digit spares the long names of functions.
  /\b(?=[a-z]*\d)[1-9a-z]{33,44}\b/gi,
];

/** Takes links out of a text: a node's holds its key, a site's tells where the user has been. */
export function redactUrls(text: string): string {
  return text.replace(URL_PATTERN, '[url]');
}

/** Takes the addresses of accounts out of a text: one of them shows all that its owner holds. */
export function redactAddresses(text: string): string {
  return ADDRESS_PATTERNS.reduce((clean, pattern) => clean.replace(pattern, '[address]'), text);
}

/** A copy without links and addresses, in values and in names alike. */
export function redactWhereabouts(value: Json): Json {
  if (typeof value === 'string') return redactBoth(value);
  if (Array.isArray(value)) return value.map(redactWhereabouts);
  if (typeof value !== 'object' || value === null) return value;
  return Object.fromEntries(Object.entries(value).map(([name, entry]) => [redactBoth(name), redactWhereabouts(entry)]));
}

function redactBoth(text: string): string {
  return redactAddresses(redactUrls(text));
}
