/*
 * Builds hardware wallet errors from the tag of a device-management kit error, a Ledger status
 * word or a bare error code. Each path looks up a mapping in the tables and hands it to `build`,
 * together with metadata that keeps the original tag or status word where there is one.
 */
import { HardwareWalletError } from './HardwareWalletError';
import { DMK_ERROR_TAGS, findErrorMapping, LEDGER_ERROR_MAPPINGS } from './mappings';
import { Category, ErrorCode, type ErrorMapping, Severity } from './types';

const UNKNOWN: ErrorMapping = {
  code: ErrorCode.Unknown,
  severity: Severity.Err,
  category: Category.Unknown,
  message: 'Unknown error',
};

/** The mapping of a device-management kit's error, if its tag is known. */
export function getDmkErrorFromTag(error: unknown): { code: ErrorCode; tag: string } | undefined {
  const tag = (error as { _tag?: unknown } | null | undefined)?._tag;
  // An own-property check keeps a tag such as `toString` from matching an inherited member of the
  // table.
  if (typeof tag !== 'string' || !Object.hasOwn(DMK_ERROR_TAGS, tag)) return undefined;
  return { code: DMK_ERROR_TAGS[tag]!, tag };
}

export function createDmkError(tag: string, cause?: unknown): HardwareWalletError {
  const code = Object.hasOwn(DMK_ERROR_TAGS, tag) ? DMK_ERROR_TAGS[tag]! : ErrorCode.Unknown;
  // The code is set last, so it survives even when no mapping exists and the other fields come
  // from `UNKNOWN`.
  return build({ ...(findErrorMapping(code) ?? UNKNOWN), code }, { errorName: tag }, cause);
}

/** `statusWord` is "0x" and lower-case hex digits. */
export function isKnownLedgerError(statusWord: string): boolean {
  return Object.hasOwn(LEDGER_ERROR_MAPPINGS, statusWord);
}

export function createLedgerError(statusWord: string, cause?: unknown): HardwareWalletError {
  const mapping = isKnownLedgerError(statusWord) ? LEDGER_ERROR_MAPPINGS[statusWord]! : UNKNOWN;
  // `parseInt` accepts the `0x` prefix: `0x6985` gives the status code 27013.
  return build(mapping, { statusCode: Number.parseInt(statusWord, 16), hexCode: statusWord }, cause);
}

/** Creates the error of a keyring whose present state does not allow a request. */
export function createKeyringStateError(code: ErrorCode): HardwareWalletError {
  return build({ ...(findErrorMapping(code) ?? UNKNOWN), code });
}

function build(
  { code, severity, category, message }: ErrorMapping,
  metadata?: Record<string, unknown>,
  cause?: unknown,
) {
  return new HardwareWalletError(message, { code, severity, category, userMessage: message, metadata, cause });
}
