/*
 * Builds the requests that register or remove a phone's push token, and reduces the data of an
 * arriving push to the fields for analytics. Adding and removing go through one function, so both
 * use the same endpoint and headers, and the caller supplies the body.
 */
import { type FetchFunction, sendRequest } from '@nembra/controller-host';
import { isObject } from '@nembra/primitives';
import type { PushConfiguration } from './types';

/** The endpoint where a phone's token is registered and linked to addresses (POST), and removed (DELETE). */
export const REGISTRATION_TOKENS_ENDPOINT = (pushApi: string): string => `${pushApi}/api/v2/token`;

export type RegistrationMetadata = { platform: string; locale: string; os?: string; appVersion?: string };

export function getRegistrationTokenMetadata({
  platform,
  os,
  appVersion,
  getLocale,
}: Pick<PushConfiguration, 'platform' | 'os' | 'appVersion' | 'getLocale'>): RegistrationMetadata {
  // Because of `||`, an empty locale falls back to 'en' just like a missing one. An empty or
  // missing `os` or `appVersion` leaves its key out altogether.
  return { platform, locale: getLocale?.() || 'en', ...(os && { os }), ...(appVersion && { appVersion }) };
}

export function sendRegistration({
  url,
  fetchFunction,
  method,
  bearerToken,
  body,
}: {
  url: string;
  fetchFunction?: FetchFunction;
  method: 'POST' | 'DELETE';
  bearerToken: string;
  body: object;
}): Promise<void> {
  return sendRequest(REGISTRATION_TOKENS_ENDPOINT(url), {
    fetchFunction,
    method,
    headers: { 'Content-Type': 'application/json', Authorization: `Bearer ${bearerToken}` },
    body: JSON.stringify(body),
  });
}

export type PushAnalyticsPayload = {
  notification_id: string;
  notification_type: string;
  notification_subtype: string;
  chain_id?: number;
  deeplink?: string;
};

/** The data of a push for the analytics; null when the push does not name its type. */
export function toPushAnalyticsPayload(data: unknown): PushAnalyticsPayload | null {
  if (!isObject(data)) return null;
  // Numbers become text, so a `chain_id` of 1 and one of '1' both end as the number 1. Other kinds
  // of values read as empty, as if the field were missing.
  const read = (name: string) => {
    const value = data[name];
    return typeof value === 'string' || typeof value === 'number' ? String(value) : '';
  };
  const [id, type, chainId, deeplink] = ['notification_id', 'notification_type', 'chain_id', 'deeplink'].map(read);
  // A push without an id gives null too.
  if (!id || !type) return null;
  return {
    notification_id: id,
    notification_type: type,
    notification_subtype: read('notification_subtype'),
    ...(chainId && { chain_id: Number(chainId) }),
    ...(deeplink && { deeplink }),
  };
}
