/** The trade may have been sent, and there is no way to find out. */
export class UncertainTradeError extends Error {
  override readonly name = 'UncertainTradeError';
}
