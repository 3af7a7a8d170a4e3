/*
 * Records one onboarding as a parent trace, with child traces for its steps and errors. The parent
 * is looked up through `JOURNEY` instead of being passed around, so `startJourney` has to run
 * before the steps for them to attach to it.
 */
import type { TraceAttributes } from '@nembra/controller-host';
import { toErrorMessage } from '@nembra/primitives';
import { ReduxService } from '~/core/redux/ReduxService';
import { endTrace, getTraceContext, getTraceTags, TraceName, TraceOperation, trace } from '~/util/trace';

const JOURNEY = { name: TraceName.OnboardingJourneyOverall };
const op = TraceOperation.OnboardingUserJourney;
/**
 * Read at each call, so the tags reflect the store at that moment.
 */
const getTags = () => getTraceTags(ReduxService.store.getState());

/** The parent trace of an onboarding; undefined once it has ended. */
export const getJourney = () => getTraceContext(JOURNEY);

export function startJourney(): void {
  trace({ ...JOURNEY, op, tags: getTags(), data: { perf_fix: 'trace-registry-v1' } });
}

export function startJourneyStep(name: string, tags: TraceAttributes = getTags()): void {
  trace({ name, op, tags, parentContext: getJourney() });
}

/**
 * The last step ends before its parent. Earlier steps have to be ended by their callers.
 */
export function endJourney(lastStepName: string): void {
  endTrace({ name: lastStepName });
  endTrace(JOURNEY);
}

/** Adds a refused password of a social login to the onboarding's trace. */
export function traceLoginError(error: unknown): void {
  const parentContext = getJourney();
  // Without a running journey the error is left out rather than recorded without a parent.
  if (!parentContext) return;
  const name = TraceName.OnboardingPasswordLoginError;
  trace({ name, op: TraceOperation.OnboardingError, tags: { errorMessage: toErrorMessage(error) }, parentContext });
  endTrace({ name });
}

export function traceSetupError(error: unknown): void {
  if (!getJourney()) return;
  startJourneyStep(TraceName.OnboardingPasswordSetupError, { errorMessage: String(error) });
  endTrace({ name: TraceName.OnboardingPasswordSetupError });
}
