/*
 * Gives hardware wallet failures one error class that carries a code, severity, category and a
 * text for the user besides the developer's message.
 */
import type { Category, ErrorCode, Severity } from './types';

export type HardwareWalletErrorOptions<Metadata = Record<string, unknown>> = {
  code: ErrorCode;
  severity: Severity;
  category: Category;
  userMessage: string;
  metadata?: Metadata;
  cause?: unknown;
};

/** Any error of a device or its connection. `message` is for developers. */
export class HardwareWalletError<Metadata = Record<string, unknown>> extends Error {
  override readonly name: string = 'HardwareWalletError';
  readonly code: ErrorCode;
  readonly severity: Severity;
  readonly category: Category;
  readonly userMessage: string;
  readonly metadata: Metadata;

  constructor(
    message: string,
    { code, severity, category, userMessage, metadata = {} as Metadata, cause }: HardwareWalletErrorOptions<Metadata>,
  ) {
    // Passing `{ cause: undefined }` would still create an own `cause` property, so the options
    // are left out when there is no cause.
    super(message, cause === undefined ? undefined : { cause });
    this.code = code;
    this.severity = severity;
    this.category = category;
    this.userMessage = userMessage;
    this.metadata = metadata;
  }

  static isHardwareWalletError(value: unknown): value is HardwareWalletError {
    // A plain object with the same fields doesn't pass, since this checks the prototype chain.
    return value instanceof HardwareWalletError;
  }
}
