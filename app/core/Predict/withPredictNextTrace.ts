/*
 * Wraps an asynchronous operation in a trace that records success or failure, and hands its result
 * or error on unchanged.
 */
import { PREDICT_NEXT_FEATURE_NAME, type WithPredictNextTrace } from '@nembra/predict-controller';
import { endTrace, type TraceRequest, trace } from '~/util/trace';

/** Traces an operation of the second venue. */
export const withPredictNextTrace: WithPredictNextTrace = async (
  { method, name, op, tags, data, resultData },
  operation,
) => {
  // The start and the end of a trace are matched by this id together with the name.
  const id = `${method}-${Date.now()}`;
  let endData: TraceRequest['tags'] = {};
  trace({ name, op, id, tags: { feature: PREDICT_NEXT_FEATURE_NAME, ...tags }, ...(data && { data }) });
  try {
    const result = await operation();
    endData = { success: true, ...resultData?.(result) };
    return result;
  } catch (error) {
    endData = { success: false, error: error instanceof Error ? error.message : 'Unknown error' };
    throw error;
  } finally {
    // Runs on both paths, so a failed operation closes its trace too.
    endTrace({ name, id, data: endData });
  }
};
