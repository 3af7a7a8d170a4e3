import type { Json } from '@nembra/primitives';

/** Properties as reports name them: `marketId` is "market_id". What is not known is left out. */
export function toEventProperties(properties: Record<string, Json | undefined>): Record<string, Json> {
  const known = Object.entries(properties).filter((entry): entry is [string, Json] => entry[1] !== undefined);
  return Object.fromEntries(
    known.map(([name, value]) => [name.replace(/[A-Z]/g, (letter) => `_${letter.toLowerCase()}`), value]),
  );
}
