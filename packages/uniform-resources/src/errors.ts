/** A text is not the code that it claims to be. */
export class UniformResourceError extends Error {
  override readonly name = 'UniformResourceError';
}
