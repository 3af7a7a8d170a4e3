/*
 * Fetches the block list and the scan verdicts over HTTP and checks their shape before they are
 * used. A failed request or an answer of the wrong shape throws, and the caller has to catch it.
 * Single bad entries are skipped instead.
 */
import { type FetchFunction, fetchJson } from '@nembra/controller-host';
import * as v from 'valibot';
import { AddressScanResultType, RecommendedAction, TokenScanResultType } from './types';

const TIMEOUT_MS = 5_000;
/**
 * The most ids in one request; longer lists are split.
 */
const MAX_IDS = 50;

// An unknown verdict is treated as missing.
const VERDICTS = {
  sites: v.picklist(Object.values(RecommendedAction)),
  addresses: v.picklist([
    AddressScanResultType.Benign,
    AddressScanResultType.Trusted,
    AddressScanResultType.Warning,
    AddressScanResultType.Malicious,
  ]),
  tokens: v.picklist(Object.values(TokenScanResultType)),
};
export type ScanKind = keyof typeof VERDICTS;
export type VerdictOf<Kind extends ScanKind> = v.InferOutput<(typeof VERDICTS)[Kind]>;

type Service = { baseUrl: string; fetchFunction?: FetchFunction };

// The list is too long to check each entry with the schema library.
const ListSchema = v.object({ hosts: v.custom<unknown[]>(Array.isArray) });
/**
 * The values stay unchecked here, so that one odd verdict does not reject the whole answer.
 */
const AnswerSchema = v.object({ verdicts: v.record(v.string(), v.unknown()) });

export async function fetchPhishingList({ baseUrl, fetchFunction }: Service): Promise<Set<string>> {
  const { hosts } = v.parse(ListSchema, await fetchJson(`${baseUrl}/list`, { timeoutMs: TIMEOUT_MS, fetchFunction }));
  // Entries that are not text are dropped one by one.
  return new Set(hosts.filter((host) => typeof host === 'string'));
}

/** The verdicts by id. Ids without a verdict are left out. */
export async function fetchVerdicts<Kind extends ScanKind>(
  { baseUrl, fetchFunction }: Service,
  kind: Kind,
  ids: string[],
): Promise<Map<string, VerdictOf<Kind>>> {
  const verdicts = new Map<string, VerdictOf<Kind>>();
  // The batches go one after the other: 120 ids make requests of 50, 50 and 20. If one fails, the
  // verdicts of the earlier ones are lost too.
  for (let start = 0; start < ids.length; start += MAX_IDS) {
    const asked = ids.slice(start, start + MAX_IDS);
    const body = await fetchJson(`${baseUrl}/scan/${kind}`, {
      method: 'POST',
      headers: { 'Content-Type': 'application/json' },
      body: JSON.stringify({ ids: asked }),
      timeoutMs: TIMEOUT_MS,
      fetchFunction,
    });
    const answer = v.parse(AnswerSchema, body).verdicts;
    for (const id of asked) {
      // Walks the ids that were asked, so extra ids in an answer are ignored.
      const read = v.safeParse(VERDICTS[kind], Object.hasOwn(answer, id) ? answer[id] : undefined);
      if (read.success) verdicts.set(id, read.output as VerdictOf<Kind>);
    }
  }
  return verdicts;
}
