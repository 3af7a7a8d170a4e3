import type { Json } from '@nembra/primitives';

/** Converts property names for reports (`marketId` becomes "market_id"), and leaves out undefined values. */
export function toEventProperties(properties: Record<string, Json | undefined>): Record<string, Json> {
  const known = Object.entries(properties).filter((entry): entry is [string, Json] => entry[1] !== undefined);
  return Object.fromEntries(
    known.map(([name, value]) => [name.replace(/[A-Z]/g, (letter) => `_${letter.toLowerCase()}`), value]),
  );
}
