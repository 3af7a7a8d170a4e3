import { isObject } from '@nembra/primitives';
import { base64 } from '@scure/base';
import type { SessionRequest } from './types';

const UUID = '[0-9a-f]{8}(?:-[0-9a-f]{4}){3}-[0-9a-f]{12}';
const UUID_PATTERN = new RegExp(`^${UUID}$`, 'i');
/** A mailbox's name: its purpose, and a UUID that cannot be guessed. */
const CHANNEL_PATTERN = new RegExp(`^[a-z][a-z-]{0,30}:${UUID}$`, 'i');
const LONGEST_KEY = 200;
const KEY_BYTES = 33;

export const isRelayChannel = (text: unknown): text is string => typeof text === 'string' && CHANNEL_PATTERN.test(text);
export const isSessionId = (text: unknown): text is string => typeof text === 'string' && UUID_PATTERN.test(text);

/** Whether an unknown value has the format of a request. It may have expired. */
export function isSessionRequest(value: unknown): value is SessionRequest {
  if (!isObject(value)) return false;
  const { id, channel, publicKeyB64, mode, expiresAt } = value as Partial<Record<keyof SessionRequest, unknown>>;
  return (
    isSessionId(id) &&
    isRelayChannel(channel) &&
    isPublicKey(publicKeyB64) &&
    (mode === 'trusted' || mode === 'untrusted') &&
    typeof expiresAt === 'number' &&
    Number.isFinite(expiresAt)
  );
}

export function isPublicKey(text: unknown): text is string {
  if (typeof text !== 'string' || text.length > LONGEST_KEY) return false;
  try {
    return base64.decode(text).length === KEY_BYTES;
  } catch {
    return false;
  }
}
