import { AbstractWalletError, ApiRequestError, HttpRequestError, ValidationError } from '@nktkas/hyperliquid';

/** What the exchange says of one element of an action. */
export type ActionStatus =
  | string
  | {
      error?: string;
      resting?: { oid: number };
      filled?: { oid: number; totalSz: string; avgPx: string };
      running?: { twapId: number };
    };

/** What it says of each of so many. Fails when it took none of them, or when nobody knows. */
export async function readStatuses(
  count: number,
  action: Promise<{ response: { data: { statuses: readonly unknown[] } } }>,
): Promise<ActionStatus[]> {
  const statuses = await readAllStatuses(action);
  const [first] = statuses;
  // What is wrong with the action as a whole is said once.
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
    // One refused element is enough for the client to throw, with the answer to all of them inside.
    const answer = error instanceof ApiRequestError ? Object(error.response).response : undefined;
    const statuses = Object(Object(answer).data).statuses;
    if (Array.isArray(statuses) && statuses.length > 0) return statuses;
    throw error;
  }
}

/** Whether a signed action that failed may have been done all the same: it was sent, and its answer got lost. */
export function isOutcomeUnknown(error: unknown): boolean {
  const status = error instanceof HttpRequestError ? (error.response?.status ?? 0) : 0;
  // Turned away at the door, as when too many come at once.
  const isRefused = status >= 400 && status < 500 && status !== 408;
  const isKnown = [ApiRequestError, AbstractWalletError, ValidationError].some((type) => error instanceof type);
  return !isKnown && !isRefused;
}

export const getRefusal = (status: ActionStatus | undefined): string | undefined =>
  typeof status === 'object' ? status.error : undefined;

/** What a cancel has come to: "refused" leaves the order in the book, after all else it no longer waits there. */
export function classifyCancelStatus(refusal: string | undefined): 'canceled' | 'gone' | 'refused' {
  if (refusal === undefined) return 'canceled';
  return /already canceled, or filled|: (filled|unknown)$/.test(refusal) ? 'gone' : 'refused';
}
