export type TimeSources = {
  /** The URLs of the product's own back ends. */
  backEnds: readonly string[];
  /** Milliseconds on a clock that the user cannot change, counted from any moment. */
  steadyNow(): number;
};

let sources: TimeSources | undefined;
/**
 * The differences between the correct time and the steady clock: first by the phone's own clock, then by each of the
 * latest responses.
 */
let leadsMs: readonly number[] = [];

const WITNESSES = 3;

/**
 * The time in milliseconds since 1970, corrected by the product's back ends; until one has answered, the phone's
 * clock. Use it for all deadlines that others check, except those of a contract, which depend on the chain's newest
 * block.
 */
export function correctedNow(): number {
  return sources && leadsMs.length > 0 ? Math.round(sources.steadyNow() + getAgreedLead()) : Date.now();
}

/**
 * The first response is used directly. From the second one on the median of three is used, so that a single wrong one
 * has no effect.
 */
function getAgreedLead(): number {
  const latest = leadsMs.at(-1) ?? 0;
  return leadsMs.length < WITNESSES ? latest : ([...leadsMs].sort((one, other) => one - other)[1] ?? latest);
}

/** Corrects the time by the responses of the back ends, until the returned function is called. */
export function learnTimeFrom(newSources: TimeSources): () => void {
  sources = newSources;
  leadsMs = [];
  return () => {
    if (sources === newSources) sources = undefined;
  };
}

/** Call it when a request is sent, and the returned function with the response. */
export function followRequest(url: string, method = 'GET'): (response: Response) => void {
  const asked = sources;
  if (!asked?.backEnds.some((backEnd) => isBelow(url, backEnd))) return () => undefined;
  const leftAt = asked.steadyNow();
  return ({ headers }) => {
    const toldMs = Date.parse(headers.get('date') ?? '');
    if (asked !== sources || Number.isNaN(toldMs) || mayBeStored(method, headers)) return;
    const steadyMs = asked.steadyNow();
    // The header has whole seconds, and was written at some time during the request. A time within this range is not
    // corrected.
    const latestMs = toldMs + 1000 + steadyMs - leftAt;
    const leadMs = Math.min(Math.max(correctedNow(), toldMs), latestMs) - steadyMs;
    const known = leadsMs.length > 0 ? leadsMs : [Date.now() - steadyMs];
    leadsMs = [...known, leadMs].slice(-WITNESSES);
  };
}

function isBelow(url: string, backEnd: string): boolean {
  const base = backEnd.replace(/\/$/, '');
  return base !== '' && url.startsWith(base) && ['', '/', '?'].includes(url.charAt(base.length));
}

/** Whether the response may come from a cache, and so have an old time. */
function mayBeStored(method: string, headers: Headers): boolean {
  const isRead = ['GET', 'HEAD'].includes(method.toUpperCase());
  return headers.has('age') || (isRead && !/\bno-store\b/i.test(headers.get('cache-control') ?? ''));
}
