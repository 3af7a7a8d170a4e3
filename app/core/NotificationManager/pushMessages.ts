import { isObject, isRecord, tryParseJson } from '@nembra/primitives';

/** The data of a push: only texts and records, because the push service carries nothing else. */
export type PushData = Record<string, string | object>;

/** Converts a payload to the texts that a push can carry. Undefined if none is left. */
export function toFcmDataStringRecord(payload: object | null | undefined): Record<string, string> | undefined {
  const entries = Object.entries(payload ?? {}).flatMap(([name, value]) => {
    if (value === null || value === undefined) return [];
    return [[name, typeof value === 'string' ? value : JSON.stringify(value)]];
  });
  return entries.length > 0 ? Object.fromEntries(entries) : undefined;
}

export function extractPushNotificationData(message: unknown): PushData | undefined {
  if (!isPushData(message)) return undefined;
  const inner = typeof message.dataStr === 'string' ? tryParseJson(message.dataStr) : undefined;
  return isPushData(inner) ? inner : message;
}

/** Returns the link that opens when the push is pressed. */
export function extractPushNotificationDeeplink(message: unknown): string | undefined {
  if (isRecord(message) && typeof message.deeplink === 'string' && message.deeplink) return message.deeplink;
  const deeplink = extractPushNotificationData(message)?.deeplink;
  return typeof deeplink === 'string' ? deeplink : undefined;
}

function isPushData(value: unknown): value is PushData {
  return isRecord(value) && Object.values(value).every((entry) => typeof entry === 'string' || isObject(entry));
}
