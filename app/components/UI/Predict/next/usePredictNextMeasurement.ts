import { PREDICT_NEXT_FEATURE_NAME } from '@nembra/predict-controller';
import { useEffect, useRef, useState } from 'react';
import { endTrace, type TraceName, TraceOperation, type TraceRequest, trace } from '~/util/trace';

export type PredictNextMeasurement = {
  traceName: TraceName;
  op?: TraceOperation;
  /** The screen is ready when all of them are true. With none it is never ready. */
  conditions: readonly boolean[];
  debugContext?: TraceRequest['data'];
};

/** Measures once how long a screen takes from its first render until it is ready. */
export function usePredictNextMeasurement({
  traceName,
  op = TraceOperation.PredictOperation,
  conditions,
  debugContext,
}: PredictNextMeasurement): void {
  const [id] = useState(() => crypto.randomUUID());
  const latest = useRef(debugContext);
  latest.current = debugContext;
  // A trace has to end with the name that it started with, even if `traceName` has changed.
  const running = useRef<TraceName>(undefined);
  const hasBegun = useRef(false);
  const isReady = conditions.length > 0 && conditions.every(Boolean);

  useEffect(() => {
    if (!hasBegun.current) {
      hasBegun.current = true;
      running.current = traceName;
      const data = latest.current;
      trace({ name: traceName, op, id, tags: { feature: PREDICT_NEXT_FEATURE_NAME }, ...(data && { data }) });
    }
    if (!isReady || !running.current) return;
    endTrace({ name: running.current, id, data: { success: true } });
    running.current = undefined;
  }, [id, op, isReady, traceName]);

  useEffect(
    () => () => {
      if (!running.current) return;
      endTrace({ name: running.current, id, data: { success: false, reason: 'unmounted' } });
      running.current = undefined;
    },
    [id],
  );
}
