import { BrokenCircuitError, HttpError } from '@nembra/controller-host';

export const RAMPS_ERROR_CODES = { CIRCUIT_BREAKER_OPEN: 'CIRCUIT_BREAKER_OPEN' } as const;

/** The user's region is known, but nothing can be bought or sold there. */
export class RegionNotServedError extends Error {
  override readonly name = 'RegionNotServedError';
}

/** A failure's key and message for the state and the screens. */
export function getRampsErrorInfo(error: unknown): { errorKey: string | null; message: string } {
  const { message } = Object(error) as { message?: unknown };
  const text = typeof message === 'string' ? message : typeof error === 'string' ? error : undefined;
  // An error that passed through a messenger or a query may have lost its class.
  const isCircuitOpen = error instanceof BrokenCircuitError || text?.includes(new BrokenCircuitError().message);
  return {
    errorKey: text !== undefined && isCircuitOpen ? RAMPS_ERROR_CODES.CIRCUIT_BREAKER_OPEN : null,
    message: text ?? 'Unknown error',
  };
}

/** The message of a failed request, in the format that callers parse. Remove the query and body before logging it. */
export function describeFailedFetch(url: string, status: number): string {
  return `Fetching '${url}' failed with status '${status}'`;
}

export async function checkResponse(response: Response, url: string): Promise<Response> {
  if (!response.ok) throw new HttpError(response.status, describeFailedFetch(url, response.status));
  return response;
}
