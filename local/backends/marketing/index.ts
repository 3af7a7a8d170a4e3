/*
 * Answers banner requests with fixed texts, so that a client can be tried against good, missing,
 * malformed and slow answers. Most scenarios share `answer`, which checks the key, reads the
 * placements and draws a banner for each with the function it was given.
 */
import { setTimeout as wait } from 'node:timers/promises';
import * as v from 'valibot';
import type { Backend, Surroundings } from '../backend';
import { readInput } from '../readInput';
import { endpoints } from '../route';

const KEY = 'marketing-key-for-local-runs';
const LATE_MS = 7_000;
const RequestSchema = v.object({ placements: v.array(v.string()), userId: v.optional(v.string()) });

const text = (value: string) => ({ type: 'string', value });

/** The marketing service: answers one banner for each requested placement. */
export function createMarketing(_world: Surroundings) {
  // `properties` replaces single texts inside the banner and `more` replaces its outer fields,
  // because each is spread last.
  const banner = (placementId: string, more: object = {}, properties: object = {}) => ({
    placementId,
    isControl: false,
    isTestSend: false,
    trackingId: `delivery-${placementId}`,
    properties: {
      campaign_name: text('winter'),
      variant_name: text('first'),
      title: text('Trade without a fee this week'),
      body: text('Swaps between dollars cost only the network fee until Sunday.'),
      cta_text: text('Open swaps'),
      link: text('vornel://swap'),
      ...properties,
    },
    ...more,
  });
  // `map` also passes an index and the array to `draw`. Scenarios therefore wrap `banner` in a
  // function of one argument, or these would land in `more` and `properties`.
  const answer = (draw: (placementId: string) => object, waitMs = 0) =>
    endpoints({
      'POST /v1/banners': async ({ headers, body }) => {
        if (headers.authorization !== `Bearer ${KEY}`) return { status: 401, body: { error: 'No key' } };
        const { placements } = readInput(RequestSchema, body);
        // Waits only after the key and body are checked, so a bad request fails at once even in
        // `late`.
        if (waitMs > 0) await wait(waitMs);
        return { body: { banners: placements.map(draw) } };
      },
    });
  return {
    scenarios: {
      normal: answer((place) => banner(place)),
      empty: endpoints({ 'POST /v1/banners': () => ({ body: { banners: [] } }) }),
      wrong: endpoints({ 'POST /v1/banners': () => ({ body: { banners: 'one' } }) }),
      /** The user is in the control group, which sees no banner. */
      control: answer((place) => banner(place, { isControl: true })),
      /** Answers later than the home waits for a banner. */
      late: answer((place) => banner(place), LATE_MS),
      'hostile-link': answer((place) => banner(place, {}, { link: text(' Vornel://connect/mwp?p=1') })),
    },
  } satisfies Backend;
}
