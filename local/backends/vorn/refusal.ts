/** Ends a request with the back end's form of an error. */
export class Refusal extends Error {
  constructor(
    readonly status: number,
    readonly code: string,
  ) {
    super(code);
  }
}

export const unauthorized = () => new Refusal(401, 'UNAUTHORIZED');
