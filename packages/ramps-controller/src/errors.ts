import { BrokenCircuitError, HttpError } from '@nembra/controller-host';

export const RAMPS_ERROR_CODES = { CIRCUIT_BREAKER_OPEN: 'CIRCUIT_BREAKER_OPEN' } as const;

/** What a failure is called in the state and on the screens. */
export function getRampsErrorInfo(error: unknown): { errorKey: string | null; message: string } {
  const { message } = Object(error) as { message?: unknown };
  const text = typeof message === 'string' ? message : typeof error === 'string' ? error : undefined;
  // An error that went through a messenger or a query may have lost its kind.
  const isCircuitOpen = error instanceof BrokenCircuitError || text?.includes(new BrokenCircuitError().message);
  return {
    errorKey: text !== undefined && isCircuitOpen ? RAMPS_ERROR_CODES.CIRCUIT_BREAKER_OPEN : null,
    message: text ?? 'Unknown error',
  };
}

/** The failure of a request, as the screens and older callers read it. Cut the query and the body before it is logged. */
export function describeFailedFetch(url: string, status: number): string {
  return `Fetching '${url}' failed with status '${status}'`;
}

export async function checkResponse(response: Response, url: string): Promise<Response> {
  if (!response.ok) throw new HttpError(response.status, describeFailedFetch(url, response.status));
  return response;
}
