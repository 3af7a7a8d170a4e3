export type TimeSources = {
  /** The addresses of the product's own back ends. */
  backEnds: readonly string[];
  /** Milliseconds on a clock that the user cannot set, counted from any moment. */
  steadyNow(): number;
};

let sources: TimeSources | undefined;
/** What the steady clock lacks to the right time, by the phone's own clock and by each of the latest answers. */
let leadsMs: readonly number[] = [];

const WITNESSES = 3;

/**
 * Milliseconds since 1970 as the product's back ends count them, and by the phone's clock until one has answered. Every
 * deadline towards others is reckoned from here; what a contract judges is reckoned from the chain's newest block.
 */
export function correctedNow(): number {
  return sources && leadsMs.length > 0 ? Math.round(sources.steadyNow() + getAgreedLead()) : Date.now();
}

/** The first answer counts at once. From the second on the middle one of three does, so that a single wrong one does not. */
function getAgreedLead(): number {
  const latest = leadsMs.at(-1) ?? 0;
  return leadsMs.length < WITNESSES ? latest : ([...leadsMs].sort((one, other) => one - other)[1] ?? latest);
}

/** From now on the back ends' answers tell the time, until the returned function is called. */
export function learnTimeFrom(newSources: TimeSources): () => void {
  sources = newSources;
  leadsMs = [];
  return () => {
    if (sources === newSources) sources = undefined;
  };
}

/** Call it when a request leaves, and the returned function with the answer. */
export function followRequest(url: string, method = 'GET'): (response: Response) => void {
  const asked = sources;
  if (!asked?.backEnds.some((backEnd) => isBelow(url, backEnd))) return () => undefined;
  const leftAt = asked.steadyNow();
  return ({ headers }) => {
    const toldMs = Date.parse(headers.get('date') ?? '');
    if (asked !== sources || Number.isNaN(toldMs) || mayBeStored(method, headers)) return;
    const steadyMs = asked.steadyNow();
    // The header has whole seconds and was written while the answer was awaited: a time within these is not corrected.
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

/** An answer from a cache tells the time at which it was first given. */
function mayBeStored(method: string, headers: Headers): boolean {
  const isRead = ['GET', 'HEAD'].includes(method.toUpperCase());
  return headers.has('age') || (isRead && !/\bno-store\b/i.test(headers.get('cache-control') ?? ''));
}
