import { PERFORMANCE_CONFIG } from '@nembra/perps-controller';
import { useEffect, useRef } from 'react';
import { settlePerpsForegroundOnSpan } from '~/core/Perps';
import { DevLogger } from '~/util/logger';
import { endTrace, type TraceName, type TraceOperation, type TraceRequest, trace } from '~/util/trace';

type TraceData = TraceRequest['data'];

export type PerpsScreenTraceOptions = {
  traceName: TraceName;
  op: TraceOperation;
  startCondition: boolean;
  /** The screen is ready when all of these are true. */
  endConditions: readonly boolean[];
  resetCondition?: boolean;
  data?: TraceData;
  tags?: TraceRequest['tags'];
  endData?: TraceData;
};

/** Measures once how long a screen takes to be ready. After a reset it measures again. */
export function usePerpsScreenTrace(options: PerpsScreenTraceOptions): void {
  const { startCondition, endConditions, resetCondition = false } = options;
  const isReady = endConditions.every(Boolean);
  const latest = useRef(options);
  latest.current = options;
  const state = useRef({ runningId: '', isCompleted: false, hadStarted: false, wasReady: false });

  useEffect(() => {
    const { traceName: name, op, data, tags, endData } = latest.current;
    const now = state.current;
    if (resetCondition && (now.runningId || now.isCompleted)) {
      if (now.runningId) endTrace({ name, id: now.runningId, data: { success: false, reason: 'reset' } });
      state.current = { runningId: '', isCompleted: false, hadStarted: false, wasReady: false };
      return;
    }
    if (startCondition && !now.hadStarted && !now.runningId) {
      now.runningId = crypto.randomUUID();
      trace({ name, op, id: now.runningId, ...(data && { data }), ...(tags && { tags }) });
    }
    if (isReady && !now.wasReady && now.runningId && !now.isCompleted) {
      const marker = PERFORMANCE_CONFIG.LoggingMarkers.SentryPerformance;
      const endConditionCount = latest.current.endConditions.length;
      DevLogger.log(`${marker} PerpsScreen: ${name} completed`, {
        metric: name,
        endConditions: endConditionCount,
        context: data,
      });
      endTrace({ name, id: now.runningId, data: { success: true, ...endData } });
      now.runningId = '';
      now.isCompleted = true;
      settlePerpsForegroundOnSpan(name);
    }
    now.hadStarted = startCondition;
    now.wasReady = isReady;
  }, [startCondition, isReady, resetCondition]);
}
