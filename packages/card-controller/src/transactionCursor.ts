import { isRecord } from '@nembra/primitives';
import { base64urlnopad } from '@scure/base';
import type { CardProviderId } from './records';

const VERSION = 1;

/** Encodes where a list of transactions continues. Only the issuer that created the cursor can read it. */
export function encodeCardCursor(providerId: CardProviderId, payload: unknown): string {
  return base64urlnopad.encode(new TextEncoder().encode(JSON.stringify({ v: VERSION, p: providerId, d: payload })));
}

/** Null if the text is no cursor of this issuer. */
export function decodeCardCursor(cursor: string, providerId: CardProviderId): unknown {
  try {
    const bytes = base64urlnopad.decode(cursor.replace(/=+$/, ''));
    const content: unknown = JSON.parse(new TextDecoder().decode(bytes));
    return isRecord(content) && content.v === VERSION && content.p === providerId ? (content.d ?? null) : null;
  } catch {
    return null;
  }
}
