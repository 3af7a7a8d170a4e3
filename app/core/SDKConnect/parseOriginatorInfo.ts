import { isObject } from '@nembra/primitives';
import { base64 } from '@scure/base';
import type { OriginatorInfo } from '~/reducers/sdk';

/** Reads an app's description of itself: strict Base64 of JSON. */
export function parseOriginatorInfo({ base64OriginatorInfo }: { base64OriginatorInfo: string }): OriginatorInfo {
  const value = parseJson(decode(base64OriginatorInfo));
  if (!isOriginatorInfo(value)) throw new Error('Invalid OriginatorInfo structure');
  return value;
}

export function isOriginatorInfo(value: unknown): value is OriginatorInfo {
  if (!isObject(value)) return false;
  const isText = (name: string) => typeof value[name] === 'string';
  return (
    ['url', 'title', 'platform', 'dappId'].every(isText) &&
    ['icon', 'source', 'apiVersion'].every((name) => value[name] === undefined || isText(name))
  );
}

function decode(text: string): string {
  try {
    const decoded = new TextDecoder().decode(base64.decode(text));
    // Bytes that are not UTF-8 would change in this round trip.
    if (base64.encode(new TextEncoder().encode(decoded)) === text) return decoded;
  } catch {
    // The error is thrown below.
  }
  throw new Error('Invalid base64 string');
}

function parseJson(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch {
    throw new Error('Invalid JSON format');
  }
}
