import type { Json } from '@nembra/primitives';
import { findPhrase } from './findPhrase';
import { withoutRequestDetails } from './withoutRequestDetails';

const REDACTED = '[redacted]';
const MAX_TEXT_LENGTH = 2_000;
const MAX_DEPTH = 8;
/** One mistyped word parts a phrase in two, and what is left of it could still be completed. */
const WORDS_IN_TEXT = 5;
/** Lists and records hold single words for many reasons, but seldom that many. */
const WORDS_IN_RECORD = 11;

/** Names under which nobody outside has any business, in any spelling: "privateKey", "private_key", "PRIVATE KEY". */
const SECRET_NAME =
  /password|passcode|passphrase|mnemonic|seed|srp|phrase|private.?key|secret|vault|cipher|token$|access.?token|authorization|cookie|credential|encryption.?key|^(salt|iv|pin|params|txparams|requestdata|typeddata|calldata|signature)$/i;
/** Yes-or-no answers, counts and the like say something about a secret, but not the secret. */
const isHarmless = (value: unknown) => value === null || ['boolean', 'number', 'undefined'].includes(typeof value);

const SECRET_TEXTS: readonly RegExp[] = [
  // What a site asked to be signed or sent, quoted in a message.
  /["']?\bparams["'\\]*\s*[:=]\s*[[{][\s\S]*/gi,
  /\bauthorization["'\\]*\s*[:=].*/gi,
  /\bBearer\s+[\w.~+/=-]+/gi,
  // "password: hunter2", "access_token=abc", and the same in JSON, which an answer may hold as a text within a text.
  /(?:password|passcode|passphrase|secret|token|private.?key)["'\\]*\s*(?:[:=]|\bis\b)\s*(?:(\\*["'])[\s\S]*?(?:(?<!\\)\1|$)|[^\s"',}]+)/gi,
  // JSON web tokens.
  /\beyJ[\w-]+(?:\.[\w-]+){1,2}/g,
  // Private keys, and longer data such as that of a transaction.
  /(?:0x)?[0-9a-f]{64,}/gi,
  // Keys and encrypted data in other alphabets.
  /(?=[\w+/=-]*\d)(?=[\w+/=-]*[a-z])(?=[\w+/=-]*[A-Z])[\w+/=-]{48,}/g,
];

/**
 * A copy that may leave the phone: without recovery phrases, keys, passwords, session tokens and the content of requests.
 * It is the last guard before a sink, and no leave to hand over secrets.
 */
export function redactSecrets(value: unknown): Json {
  return redact(value, 0) ?? null;
}

/** The same for a single text. */
export function redactText(whole: string): string {
  const text = withoutRequestDetails(whole);
  const shortened = text.length > MAX_TEXT_LENGTH ? `${text.slice(0, MAX_TEXT_LENGTH)}…` : text;
  const withoutKeys = SECRET_TEXTS.reduce((clean, pattern) => clean.replace(pattern, REDACTED), shortened);
  const phrase = findPhrase(withoutKeys, WORDS_IN_TEXT);
  return phrase ? redactText(withoutKeys.replace(phrase, REDACTED)) : withoutKeys;
}

function redact(value: unknown, depth: number): Json | undefined {
  switch (typeof value) {
    case 'string':
      return redactText(value);
    case 'number':
      return Number.isFinite(value) ? value : String(value);
    case 'boolean':
      return value;
    case 'bigint':
      return redactText(value.toString());
    case 'object':
      return value === null ? null : redactObject(value, depth);
    default:
      return undefined;
  }
}

function redactObject(value: object, depth: number): Json {
  if (depth >= MAX_DEPTH) return '[…]';
  if (value instanceof Error) return { name: value.name, message: redactText(value.message) };
  if (value instanceof Date) return value.toJSON();
  const entries: [string, unknown][] =
    value instanceof Map ? [...value].map(([key, entry]) => [String(key), entry]) : Object.entries(value);
  // A phrase may come word by word, and a key byte by byte.
  const singleWords = entries.map(([, entry]) => entry).filter((entry) => /^\w+$/.test(String(entry)));
  if (ArrayBuffer.isView(value) || value instanceof ArrayBuffer || areBytes(entries) || isPhrase(singleWords)) {
    return REDACTED;
  }
  if (Array.isArray(value)) return value.map((entry) => redact(entry, depth + 1) ?? null);
  const clean = entries.map(([name, entry]) => [redactText(name), redactNamed(name, entry, depth)] as const);
  return Object.fromEntries(clean.filter(([, entry]) => entry !== undefined)) as Json;
}

function redactNamed(name: string, value: unknown, depth: number): Json | undefined {
  // The hash of a transaction looks like a private key, but everybody can read it on the chain.
  if (/hash$/i.test(name) && typeof value === 'string' && /^0x[0-9a-f]{64}$/i.test(value)) return value;
  return SECRET_NAME.test(name) && !isHarmless(value) ? REDACTED : redact(value, depth + 1);
}

function isPhrase(words: unknown[]): boolean {
  // "object" is among the listed words too, and stands in for a great deal in a report.
  return new Set(words).size >= 4 && findPhrase(words.join(' '), WORDS_IN_RECORD) !== undefined;
}

function areBytes(entries: [string, unknown][]): boolean {
  return (
    entries.length >= 16 &&
    entries.every(([, entry]) => Number.isInteger(entry) && Number(entry) >= 0 && Number(entry) <= 255)
  );
}
