import { RequestTimeoutError } from '@nembra/controller-host';
import { getRampsErrorInfo, RAMPS_ERROR_CODES } from '@nembra/ramps-controller';
import { strings } from '~/locales/i18n';

/** Matches the message of a `ConnectionLostError`, because some errors are only stored as text. */
const NO_CONNECTION = /^Network request failed/;

/**
 * The text of an error for the user: the provider's own message if there is one, but never an address or a status code.
 */
export function parseUserFacingError(error: unknown, fallback: string): string {
  const { errorKey = getRampsErrorInfo(error).errorKey, error: inner } = Object(error) as {
    errorKey?: unknown;
    error?: unknown;
  };
  if (errorKey === RAMPS_ERROR_CODES.CIRCUIT_BREAKER_OPEN) return strings('fiat_on_ramp.circuit_breaker_open');
  const message = [error instanceof Error ? error.message : error, inner].find((text) => typeof text === 'string');
  if (!message) return fallback;
  const isUnreached = error instanceof RequestTimeoutError || NO_CONNECTION.test(message);
  if (isUnreached) return strings('fiat_on_ramp.no_connection');
  const sentence = readSentence(message);
  if (sentence) return sentence;
  const isTechnical = /^fetching\s+['"]?https?:\/\//i.test(message) || /failed with status '\d+'/i.test(message);
  return isTechnical ? fallback : message;
}

/** Reads the provider's message from a body at the end of the text: `...: {"error":{"message":"..."}}`. */
function readSentence(message: string): string | undefined {
  const body = /:\s*\{/.exec(message);
  if (!body || !message.trimEnd().endsWith('}')) return undefined;
  try {
    const { error, message: own } = JSON.parse(message.slice(message.indexOf('{', body.index)));
    return [error?.message, own, error].find((text) => typeof text === 'string' && text.trim())?.trim();
  } catch {
    return undefined;
  }
}
