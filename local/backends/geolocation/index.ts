import { type Backend, notFound, type Respond } from '../backend';

/** Tells where its caller is: GET / gives `{country, region}`. */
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
      /** A country without a region, and in Asia. */
      japan: at({ country: 'JP' }),
      /** Where the securities that the US may not buy are sold. */
      mexico: at({ country: 'MX', region: 'CMX' }),
      /** Where nothing is withheld. */
      argentina: at({ country: 'AR', region: 'B' }),
    },
  } satisfies Backend;
}
