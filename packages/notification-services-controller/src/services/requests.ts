/*
 * Sends the requests to the notification services and turns their answers into checked records.
 * Most functions go through `ask`, which adds the path to the service's URL, throws for an error
 * status and returns the parsed JSON; the readers from the schemas then check what came back. The
 * request about an order calls `makeApiCall` directly and swallows its failures, while failures of
 * the others reach the caller.
 */
import { createServicePolicy, type FetchFunction, fetchAndRead, HttpError } from '@nembra/controller-host';
import type { RawFeatureAnnouncement, RawNotification } from '../records/types';
import { readAnnouncements, readApiNotifications, readSwitches } from './schemas';

/** The URL of a service and the function for requests. */
export type ServiceEnvironment = { url: string; fetchFunction?: FetchFunction };
/**
 * The body has already been received when the caller gets this, so `json()` only parses text and
 * can be called more than once.
 */
export type ApiAnswer = { ok: boolean; status: number; json(): Promise<unknown> };
export type AddressSwitch = { address: string; enabled: boolean };

/** Returns any response, including errors. Throws only when the connection fails. */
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
      // Read here, while the time limit still applies.
      const text = await response.text();
      // Parsing waits until `json()` is called, so an error page that is not JSON still yields its
      // status. Being async, it rejects for invalid JSON instead of throwing at once.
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
  // A 204 has no body, and parsing an empty text would fail.
  return answer.status === 204 ? undefined : answer.json();
}

/**
 * Returns for each address whether the service sends notifications. It is used only during the set-up, so nothing is
 * cached.
 */
export async function getNotificationsApiConfigCached(
  bearerToken: string,
  addresses: string[],
  environment: ServiceEnvironment,
): Promise<AddressSwitch[]> {
  // With no addresses there is nothing to ask, so no request is sent.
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
  // Rejects if the answer is not a list, while single invalid records in a list are just left out.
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
  // The space id is encoded so that a slash or a question mark in it cannot change the path.
  // `URLSearchParams` does the same for the query values.
  const path = `/spaces/${encodeURIComponent(spaceId)}/announcements?${query}`;
  return readAnnouncements(await ask(accessToken, environment, { path, method: 'GET' }));
}

export const PERPS_API_CREATE_ORDERS = (perpsApi: string): string => `${perpsApi}/api/v1/orders`;

/** Asks the service to notify about an order. It never throws, since the order does not depend on it. */
export async function createPerpOrderNotification(
  bearerToken: string,
  order: unknown,
  { url, fetchFunction }: ServiceEnvironment,
): Promise<void> {
  try {
    await createServicePolicy().execute(async () => {
      const { ok, status } = await makeApiCall(bearerToken, PERPS_API_CREATE_ORDERS(url), 'POST', order, fetchFunction);
      // `makeApiCall` resolves for an error status too, so this throw is what makes the policy see
      // a failure.
      if (!ok) throw new HttpError(status, `The notification service answered with status ${status}`);
    });
  } catch {
    // A failure is ignored.
  }
}
