import { createServicePolicy, type FetchFunction, fetchAndRead, HttpError } from '@nembra/controller-host';
import type { RawFeatureAnnouncement, RawNotification } from '../records/types';
import { readAnnouncements, readApiNotifications, readSwitches } from './schemas';

/** Where a service is, and the way to it. */
export type ServiceEnvironment = { url: string; fetchFunction?: FetchFunction };
export type ApiAnswer = { ok: boolean; status: number; json(): Promise<unknown> };
export type AddressSwitch = { address: string; enabled: boolean };

/** Gives whatever the service answers, also a refusal. Only a broken line fails. */
export function makeApiCall(
  bearerToken: string,
  endpoint: string,
  method: string,
  body?: unknown,
  fetchFunction?: FetchFunction,
): Promise<ApiAnswer> {
  return fetchAndRead(
    endpoint,
    {
      fetchFunction,
      method,
      headers: { 'Content-Type': 'application/json', Authorization: `Bearer ${bearerToken}` },
      ...(body !== undefined && { body: JSON.stringify(body) }),
    },
    async (response) => {
      // Read while the time-out still runs.
      const text = await response.text();
      return { ok: response.ok, status: response.status, json: async () => JSON.parse(text) };
    },
  );
}

async function ask(
  bearerToken: string,
  { url, fetchFunction }: ServiceEnvironment,
  call: { path: string; method: string; body?: unknown },
): Promise<unknown> {
  const answer = await makeApiCall(bearerToken, url + call.path, call.method, call.body, fetchFunction);
  if (!answer.ok) throw new HttpError(answer.status, `The notification service answered with status ${answer.status}`);
  return answer.status === 204 ? undefined : answer.json();
}

/** Of which of the addresses the service tells the user. Asked once while the wallet is being set up, so nothing is kept. */
export async function getNotificationsApiConfigCached(
  bearerToken: string,
  addresses: string[],
  environment: ServiceEnvironment,
): Promise<AddressSwitch[]> {
  if (addresses.length === 0) return [];
  const call = { path: '/api/v1/switches', method: 'POST', body: { addresses } };
  return readSwitches(await ask(bearerToken, environment, call));
}

export async function markNotificationsAsRead(
  bearerToken: string,
  ids: string[],
  environment: ServiceEnvironment,
): Promise<void> {
  await ask(bearerToken, environment, { path: '/api/v1/notifications/mark-as-read', method: 'POST', body: { ids } });
}

export async function fetchApiNotifications(
  bearerToken: string,
  environment: ServiceEnvironment,
): Promise<RawNotification[]> {
  return readApiNotifications(await ask(bearerToken, environment, { path: '/api/v1/notifications', method: 'GET' }));
}

export type AnnouncementsQuery = {
  accessToken: string;
  spaceId: string;
  platform: string;
  platformVersion: string;
  locale: string;
};

export async function fetchFeatureAnnouncements(
  { accessToken, spaceId, platform, platformVersion, locale }: AnnouncementsQuery,
  environment: ServiceEnvironment,
): Promise<RawFeatureAnnouncement[]> {
  const query = new URLSearchParams({ platform, version: platformVersion, locale });
  const path = `/spaces/${encodeURIComponent(spaceId)}/announcements?${query}`;
  return readAnnouncements(await ask(accessToken, environment, { path, method: 'GET' }));
}

export const PERPS_API_CREATE_ORDERS = (perpsApi: string): string => `${perpsApi}/api/v1/orders`;

/** Lets the service tell of an order. It never fails: the order does not depend on it. */
export async function createPerpOrderNotification(
  bearerToken: string,
  order: unknown,
  { url, fetchFunction }: ServiceEnvironment,
): Promise<void> {
  try {
    await createServicePolicy().execute(async () => {
      const { ok, status } = await makeApiCall(bearerToken, PERPS_API_CREATE_ORDERS(url), 'POST', order, fetchFunction);
      if (!ok) throw new HttpError(status, `The notification service answered with status ${status}`);
    });
  } catch {
    // Nobody waits for it.
  }
}
