/** How the issuer says no: its clients show and match its words. */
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
