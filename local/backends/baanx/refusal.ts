/** An error answer of the issuer. Clients show and match its message. */
export class BaanxRefusal extends Error {
  override readonly name = 'BaanxRefusal';

  constructor(
    readonly status: number,
    message: string,
    readonly errorCode?: string,
  ) {
    super(message);
  }
}
