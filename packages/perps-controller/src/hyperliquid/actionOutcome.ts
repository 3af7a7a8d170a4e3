import { AbstractWalletError, ApiRequestError, HttpRequestError, ValidationError } from '@nktkas/hyperliquid';

/** The exchange's answer for one element of an action. */
export type ActionStatus =
  | string
  | {
      error?: string;
      resting?: { oid: number };
      filled?: { oid: number; totalSz: string; avgPx: string };
      running?: { twapId: number };
    };

/** Returns the status of each element. Throws when the exchange accepted none, or when the outcome is unknown. */
export async function readStatuses(
  count: number,
  action: Promise<{ response: { data: { statuses: readonly unknown[] } } }>,
): Promise<ActionStatus[]> {
  const statuses = await readAllStatuses(action);
  const [first] = statuses;
  // An error in the action as a whole is returned only once.
  if (statuses.length === 1 && getRefusal(first) !== undefined) return new Array(count).fill(first);
  if (statuses.length !== count) throw new Error('The exchange has not answered for each element');
  return statuses;
}

async function readAllStatuses(
  action: Promise<{ response: { data: { statuses: readonly unknown[] } } }>,
): Promise<ActionStatus[]> {
  try {
    return (await action).response.data.statuses as ActionStatus[];
  } catch (error) {
    // The client throws if any element was refused; the error contains the statuses of all.
    const answer = error instanceof ApiRequestError ? Object(error.response).response : undefined;
    const statuses = Object(Object(answer).data).statuses;
    if (Array.isArray(statuses) && statuses.length > 0) return statuses;
    throw error;
  }
}

/** Whether a failed action may still have been executed: it was sent, but its answer was lost. */
export function isOutcomeUnknown(error: unknown): boolean {
  const status = error instanceof HttpRequestError ? (error.response?.status ?? 0) : 0;
  // Rejected before execution, for example by a rate limit.
  const isRefused = status >= 400 && status < 500 && status !== 408;
  const isKnown = [ApiRequestError, AbstractWalletError, ValidationError].some((type) => error instanceof type);
  return !isKnown && !isRefused;
}

export const getRefusal = (status: ActionStatus | undefined): string | undefined =>
  typeof status === 'object' ? status.error : undefined;

/** The result of a cancellation. Only "refused" leaves the order in the book. */
export function classifyCancelStatus(refusal: string | undefined): 'canceled' | 'gone' | 'refused' {
  if (refusal === undefined) return 'canceled';
  return /already canceled, or filled|: (filled|unknown)$/.test(refusal) ? 'gone' : 'refused';
}
