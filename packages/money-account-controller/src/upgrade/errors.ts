/*
 * Tells failures that may pass from those that repeating cannot cure. The step error wraps the
 * cause, adds the step's name and copies the terminal flag, so callers need to look only at the
 * wrapper.
 */
import { toErrorMessage } from '@nembra/primitives';

/** Repeating the upgrade cannot help. */
export class TerminalUpgradeError extends Error {
  override readonly name = 'TerminalUpgradeError';
  readonly terminal = true;
}

export class MoneyAccountUpgradeStepError extends Error {
  override readonly name = 'MoneyAccountUpgradeStepError';
  readonly terminal: boolean;

  constructor(
    readonly step: string,
    override readonly cause: unknown,
  ) {
    super(
      `Money Account upgrade failed at step "${step}": ${cause instanceof Error ? toErrorMessage(cause) : String(cause)}`,
    );
    // Any Error whose `terminal` is exactly true counts, whatever its class; a thrown string never
    // does.
    this.terminal = cause instanceof Error && (cause as { terminal?: unknown }).terminal === true;
  }
}

/**
 * Goes by name and shape, so an error from another copy of the class is recognised too.
 */
export const isMoneyAccountUpgradeStepError = (error: unknown): error is MoneyAccountUpgradeStepError =>
  error instanceof Error &&
  error.name === 'MoneyAccountUpgradeStepError' &&
  typeof (error as { step?: unknown }).step === 'string';

export const isTerminalMoneyAccountUpgradeError = (error: unknown): boolean =>
  isMoneyAccountUpgradeStepError(error) && error.terminal;
