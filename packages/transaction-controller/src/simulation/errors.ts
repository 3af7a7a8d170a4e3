/**
 * Errors for a failed simulation: the code tells the kind of failure, and each subclass fixes its
 * own message and name.
 */
export const SimulationErrorCode = {
  /** The service failed or has no simulation for the chain. */
  Failed: 'simulation-failed',
  InvalidResponse: 'invalid-response',
  Reverted: 'reverted',
} as const;

export class SimulationError extends Error {
  /**
   * Typed as string because a readonly field would otherwise get the literal type, and the
   * subclasses' names would not compile.
   */
  override readonly name: string = 'SimulationError';

  constructor(
    message: string,
    readonly code: string | number = SimulationErrorCode.Failed,
  ) {
    super(message);
  }
}

/** No simulation service supports the chain. */
export class SimulationUnsupportedError extends SimulationError {
  override readonly name = 'SimulationUnsupportedError';

  constructor() {
    // Passes no code, so it gets the default `Failed`: the code alone does not tell it from a
    // general failure.
    super('Chain is not supported');
  }
}

export class SimulationInvalidResponseError extends SimulationError {
  override readonly name = 'SimulationInvalidResponseError';

  constructor() {
    super('Invalid response from simulation API', SimulationErrorCode.InvalidResponse);
  }
}

export class SimulationRevertedError extends SimulationError {
  override readonly name = 'SimulationRevertedError';

  constructor() {
    super('Transaction was reverted', SimulationErrorCode.Reverted);
  }
}
