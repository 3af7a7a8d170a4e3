/** The trade may have left, and nobody can be asked. */
export class UncertainTradeError extends Error {
  override readonly name = 'UncertainTradeError';
}
