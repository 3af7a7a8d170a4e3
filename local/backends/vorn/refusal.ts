/** Thrown to answer a request with an error in the back end's format. */
export class Refusal extends Error {
  constructor(
    readonly status: number,
    readonly code: string,
  ) {
    super(code);
  }
}

export const unauthorized = () => new Refusal(401, 'UNAUTHORIZED');
