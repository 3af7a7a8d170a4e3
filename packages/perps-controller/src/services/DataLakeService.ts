/*
 * Posts an order report with the user's bearer token and repeats the request when a later attempt
 * may succeed. One trace covers all attempts: it starts with the first one and ends on success or
 * on the error that is finally thrown. The loop counter serves both as the index of the next delay
 * and as the attempt count in the trace.
 */
import { HttpError, sendRequest, wait } from '@nembra/controller-host';
import { getOptionalBearerToken } from '@nembra/profile-sync-controller';
import { PerpsTraceNames, PerpsTraceOperations } from '../constants/eventNames';
import type { PerpsServiceContext } from '../types/context';
import type { PerpsPlatformDependencies } from '../types/platform';
import { generatePerpsId } from '../utils/generatePerpsId';
import type { PerpsOrderReport } from './backEndSchemas';

/**
 * The length sets the number of retries. Attempt 0 fails and waits 1 s, attempt 1 fails and waits
 * 3 s, attempt 2 finds no entry, so its error is thrown after three requests.
 */
const RETRY_DELAYS_MS = [1_000, 3_000];
const TIMEOUT_MS = 10_000;

/** An opened or closed position. `retryCount` is the number of earlier attempts. */
export type PerpsPositionReport = Omit<PerpsOrderReport, 'isTestnet'> & { retryCount?: number; _traceId?: string };

type Options = {
  infrastructure: Pick<PerpsPlatformDependencies, 'tracer'>;
  url: string | undefined;
  getBearerToken(): Promise<string>;
};

/** Reports trades to the product's data lake under the user's profile. Without a profile nothing is reported. */
export class DataLakeService {
  readonly #options: Options;

  constructor(options: Options) {
    this.#options = options;
  }

  async reportOrder({
    retryCount = 0,
    _traceId = generatePerpsId('report'),
    context,
    ...report
  }: PerpsPositionReport & { isTestnet: boolean; context: PerpsServiceContext }): Promise<void> {
    const { infrastructure, url, getBearerToken } = this.#options;
    if (!url) return;
    const token = await getOptionalBearerToken(getBearerToken);
    if (!token) return;
    const trace = { name: PerpsTraceNames.ReportOrder, id: _traceId };
    const { provider, isTestnet } = context.tracingContext;
    // A caller that starts above 0 continues an earlier trace and has to pass its `_traceId`, or
    // the end will not match the start.
    if (retryCount === 0) {
      infrastructure.tracer.trace({ ...trace, op: PerpsTraceOperations.Operation, tags: { provider, isTestnet } });
    }
    for (let attempt = retryCount; ; attempt++) {
      try {
        await sendRequest(`${url}/api/v1/orders`, {
          method: 'POST',
          headers: { 'Content-Type': 'application/json', Authorization: `Bearer ${token}` },
          body: JSON.stringify(report),
          timeoutMs: TIMEOUT_MS,
        });
        infrastructure.tracer.endTrace({ ...trace, data: { success: true, attempts: attempt + 1 } });
        return;
      } catch (error) {
        // Undefined once the delays are used up.
        const delayMs = RETRY_DELAYS_MS[attempt];
        // A rejected report would be rejected again.
        if (delayMs === undefined || (error instanceof HttpError && error.httpStatus < 500)) {
          infrastructure.tracer.endTrace({ ...trace, data: { success: false, attempts: attempt + 1 } });
          throw error;
        }
        await wait(delayMs);
      }
    }
  }
}
