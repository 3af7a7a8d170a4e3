/*
 * Gives fixed verdicts that depend only on the text of each id, so a test can choose a result by
 * its choice of host or address. Sites are judged by the first label of the host, addresses and
 * tokens by the known addresses they contain. Nothing is stored between requests.
 */
import { setTimeout as wait } from 'node:timers/promises';
import * as v from 'valibot';
import type { Backend } from '../backend';
import { readInput } from '../readInput';
import { endpoints } from '../route';
import { screenedAddresses } from '../security-alerts/addresses';
import { scannedAddresses, scannedSites } from './hosts';

const IdsSchema = v.object({ ids: v.array(v.string()) });
const SLOW_MS = 3_000;

/**
 * The undefined entry is deliberate: it means that there is no verdict, while a word absent from
 * this table gets `NONE`.
 */
const SITE_VERDICTS: Record<string, string | undefined> = {
  [scannedSites.malicious]: 'BLOCK',
  [scannedSites.suspicious]: 'WARN',
  [scannedSites.verified]: 'VERIFIED',
  [scannedSites.unscannable]: undefined,
};

/**
 * Detects phishing: GET /list returns blocked hosts, POST /scan/sites, /scan/addresses and /scan/tokens a verdict on
 * each id.
 */
export function createPhishing() {
  const scan = (judge: (id: string) => string | undefined) =>
    endpoints({
      'GET /list': () => ({ body: { hosts: [`${scannedSites.listed}.sites.localhost`, 'listed.example'] } }),
      'POST /scan/sites': async ({ body }) => {
        const { ids } = readInput(IdsSchema, body);
        // One slow host delays the answer for the whole batch. The dot in the prefix keeps hosts
        // such as `slowly.example` out.
        if (ids.some((id) => id.startsWith(`${scannedSites.slow}.`))) await wait(SLOW_MS);
        return verdicts(ids, (host) => {
          // `malicious.sites.localhost` gives `malicious` and so `BLOCK`. The own-key check also
          // keeps words such as `constructor` from finding inherited properties.
          const [word = ''] = host.split('.');
          return Object.hasOwn(SITE_VERDICTS, word) ? SITE_VERDICTS[word] : 'NONE';
        });
      },
      'POST /scan/addresses': ({ body }) => verdicts(readInput(IdsSchema, body).ids, judge),
      'POST /scan/tokens': ({ body }) => verdicts(readInput(IdsSchema, body).ids, judge),
    });
  return {
    scenarios: {
      normal: scan(judgeAddress),
      empty: endpoints({
        'GET /list': () => ({ body: { hosts: [] } }),
        'POST /scan/:kind': () => verdicts([], () => ''),
      }),
      wrong: () => ({ body: { hosts: 7, verdicts: { 'listed.example': 'FINE' } } }),
    },
  } satisfies Backend;
}

/** The verdict on an address or asset id; undefined if the service has none. */
export function judgeAddress(id: string): string | undefined {
  // Searches within the id, so that an asset id containing the address matches too. Only the id is
  // put in lower case, so the known addresses must be written that way.
  const names = (...addresses: string[]) => addresses.some((address) => id.toLowerCase().includes(address));
  // The order decides if an id contains several known addresses: no verdict comes first, then
  // malicious, then suspicious.
  if (names(screenedAddresses.failing)) return undefined;
  if (names(screenedAddresses.malicious, scannedAddresses.malicious)) return 'Malicious';
  return names(screenedAddresses.suspicious, scannedAddresses.suspicious) ? 'Warning' : 'Benign';
}

/**
 * A repeated id yields one entry. JSON omits undefined values, so an id without a verdict is
 * absent once the body is serialised.
 */
const verdicts = (ids: string[], judge: (id: string) => string | undefined) => ({
  body: { verdicts: Object.fromEntries(ids.map((id) => [id, judge(id)])) },
});
