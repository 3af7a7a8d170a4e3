/** A text is not a valid part of a QR code. */
export class UniformResourceError extends Error {
  override readonly name = 'UniformResourceError';
}
