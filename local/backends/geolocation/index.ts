import { type Backend, notFound, type Respond } from '../backend';

/** Answers the caller's location: GET / returns `{country, region}`. */
export function createGeolocation() {
  const at =
    (place: object): Respond =>
    ({ method, path }) =>
      method === 'GET' && path === '/' ? { body: place } : notFound;
  return {
    scenarios: {
      normal: at({ country: 'US', region: 'NY' }),
      empty: at({}),
      wrong: at({ country: 7, region: ['NY'] }),
      /** A country in Asia, without a region. */
      japan: at({ country: 'JP' }),
      /** A place where tokenised securities are sold, which they are not in the US. */
      mexico: at({ country: 'MX', region: 'CMX' }),
      /** A place where the second card issuer serves people. */
      'new-zealand': at({ country: 'NZ' }),
      /** A place where every feature is available. */
      argentina: at({ country: 'AR', region: 'B' }),
    },
  } satisfies Backend;
}
