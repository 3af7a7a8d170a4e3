import type { Json } from '@nembra/primitives';
import { findPhrase } from './findPhrase';
import { withoutRequestDetails } from './withoutRequestDetails';

const REDACTED = '[redacted]';
const MAX_TEXT_LENGTH = 2_000;
const MAX_DEPTH = 8;
/** One mistyped word splits a phrase in two, and the remaining part could still be completed by guessing. */
const WORDS_IN_TEXT = 5;
/** Lists and records contain single words for many reasons, but rarely this many. */
const WORDS_IN_RECORD = 11;

/** Property names of secrets, in any spelling: "privateKey", "private_key", "PRIVATE KEY". */
const SECRET_NAME =
  /password|passcode|passphrase|mnemonic|seed|srp|phrase|private.?key|secret|vault|cipher|token$|access.?token|authorization|cookie|credential|encryption.?key|^(salt|iv|pin|params|txparams|requestdata|typeddata|calldata|signature)$/i;
/** Booleans, numbers and missing values say something about a secret, but do not reveal it. */
const isHarmless = (value: unknown) => value === null || ['boolean', 'number', 'undefined'].includes(typeof value);

const SECRET_TEXTS: readonly RegExp[] = [
  // The parameters of a request to sign or send, quoted in a message.
  /["']?\bparams["'\\]*\s*[:=]\s*[[{][\s\S]*/gi,
  /\bauthorization["'\\]*\s*[:=].*/gi,
  /\bBearer\s+[\w.~+/=-]+/gi,
  // "password: hunter2", "access_token=abc", and the same in JSON, which may be nested as a string within a string.
  /(?:password|passcode|passphrase|secret|token|private.?key)["'\\]*\s*(?:[:=]|\bis\b)\s*(?:(\\*["'])[\s\S]*?(?:(?<!\\)\1|$)|[^\s"',}]+)/gi,
  // JSON web tokens.
  /\beyJ[\w-]+(?:\.[\w-]+){1,2}/g,
  // Private keys, and longer data such as a transaction's.
  /(?:0x)?[0-9a-f]{64,}/gi,
  // Keys and encrypted data in other encodings.
  /(?=[\w+/=-]*\d)(?=[\w+/=-]*[a-z])(?=[\w+/=-]*[A-Z])[\w+/=-]{48,}/g,
];

/**
 * A name such as "method" or "eth_call". It is too short for a key, has too few words for a phrase, and none of the
 * patterns above matches it. Most redacted texts are names, and comparing them with each pattern is slow.
 */
const isName = (text: string) => text.length < 48 && /^[a-z]+(?:_[a-z]+){0,3}$/i.test(text);

/**
 * Returns a copy that may leave the phone, without recovery phrases, keys, passwords, session tokens and request
 * parameters. It is only the last safeguard before a log: never pass secrets to it on purpose.
 */
export function redactSecrets(value: unknown): Json {
  return redact(value, 0) ?? null;
}

/** Like `redactSecrets`, for a single string. */
export function redactText(whole: string): string {
  if (isName(whole)) return whole;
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
  // A phrase may be stored word by word, and a key byte by byte.
  const singleWords = entries.map(([, entry]) => entry).filter((entry) => /^\w+$/.test(String(entry)));
  if (ArrayBuffer.isView(value) || value instanceof ArrayBuffer || areBytes(entries) || isPhrase(singleWords)) {
    return REDACTED;
  }
  if (Array.isArray(value)) return value.map((entry) => redact(entry, depth + 1) ?? null);
  const clean = entries.map(([name, entry]) => [redactText(name), redactNamed(name, entry, depth)] as const);
  return Object.fromEntries(clean.filter(([, entry]) => entry !== undefined)) as Json;
}

function redactNamed(name: string, value: unknown, depth: number): Json | undefined {
  // A transaction hash looks like a private key, but it is public.
  if (/hash$/i.test(name) && typeof value === 'string' && /^0x[0-9a-f]{64}$/i.test(value)) return value;
  return SECRET_NAME.test(name) && !isHarmless(value) ? REDACTED : redact(value, depth + 1);
}

function isPhrase(words: unknown[]): boolean {
  // Different words are required: "object" is in the word list too, and is frequent in reports.
  return new Set(words).size >= 4 && findPhrase(words.join(' '), WORDS_IN_RECORD) !== undefined;
}

function areBytes(entries: [string, unknown][]): boolean {
  return (
    entries.length >= 16 &&
    entries.every(([, entry]) => Number.isInteger(entry) && Number(entry) >= 0 && Number(entry) <= 255)
  );
}
