/**
 * Separate error classes let callers tell a failure reported in a JSON-RPC answer, which keeps its
 * numeric code, from a chain or feature the relay does not offer and from an answer of the wrong
 * shape.
 */
export class VigiloJsonRpcError extends Error {
  override readonly name = 'VigiloJsonRpcError';

  constructor(
    message: string,
    readonly code: number,
  ) {
    super(message);
  }
}

export class VigiloChainNotSupportedError extends Error {
  override readonly name = 'VigiloChainNotSupportedError';

  constructor(chainId: string, feature?: string) {
    super(
      feature
        ? `Vigilo API: Does not support '${feature}' for chain ${chainId}`
        : `Vigilo API: Does not support chain ${chainId}`,
    );
  }
}

export class VigiloApiResponseValidationError extends Error {
  override readonly name = 'VigiloApiResponseValidationError';

  constructor(message = 'Vigilo API: Malformed response received') {
    super(message);
  }
}
