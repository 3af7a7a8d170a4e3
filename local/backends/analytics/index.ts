/*
 * Checks the shape of posted analytics events and acknowledges them, without storing anything
 * itself.
 */
import { type Backend, notFound, type Respond } from '../backend';

/** Accepts events: POST / with `{event, properties}`. Tests read them from the recorded requests. */
export function createAnalytics() {
  const collect: Respond = ({ method, path, body }) => {
    if (method !== 'POST' || path !== '/') return notFound;
    // The null test is needed because typeof null is 'object' too, and 'in' would throw on it. The
    // content of properties isn't checked.
    const isEvent =
      typeof body === 'object' &&
      body !== null &&
      'event' in body &&
      typeof body.event === 'string' &&
      'properties' in body;
    return isEvent ? { body: { success: true } } : { status: 400, body: { error: 'Expected {event, properties}' } };
  };
  return {
    scenarios: { normal: collect, empty: () => ({ status: 204 }), wrong: () => ({ body: '<html>' }) },
  } satisfies Backend;
}
