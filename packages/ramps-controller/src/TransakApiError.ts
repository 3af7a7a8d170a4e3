import { HttpError } from '@nembra/controller-host';
import { describeFailedFetch } from './errors';

export const TRANSAK_ERROR_CODES = {
  /** The user already has an active order. */
  ORDER_EXISTS: '4005',
  /** The phone number belongs to another account of the provider. */
  PHONE_ALREADY_REGISTERED: '2020',
} as const;

/** A refusal by the provider. Remove the query and body from its message before logging it. */
export class TransakApiError extends HttpError {
  override readonly name = 'TransakApiError';

  constructor(
    httpStatus: number,
    message: string,
    readonly errorCode?: string,
    readonly apiMessage?: string,
  ) {
    super(httpStatus, message);
  }
}

export function getTransakApiMessage(error: unknown): string | undefined {
  return error instanceof TransakApiError ? error.apiMessage : undefined;
}

export function isTransakPhoneRegisteredError(error: unknown): boolean {
  return error instanceof TransakApiError && error.errorCode === TRANSAK_ERROR_CODES.PHONE_ALREADY_REGISTERED;
}

export async function throwTransakApiError(response: Response, url: string): Promise<never> {
  const body = await response.text().catch(() => '');
  const { errorCode, apiMessage } = readRefusal(body);
  const message = describeFailedFetch(url, response.status);
  throw new TransakApiError(response.status, body ? `${message}: ${body}` : message, errorCode, apiMessage);
}

function readRefusal(body: string): { errorCode?: string; apiMessage?: string } {
  try {
    const { code, errorCode, message } = Object(JSON.parse(body)?.error) as Record<string, unknown>;
    const known = code ?? errorCode;
    return {
      // The code is sometimes a number.
      errorCode: known === undefined || known === null ? undefined : String(known),
      apiMessage: typeof message === 'string' ? message : undefined,
    };
  } catch {
    return {};
  }
}
