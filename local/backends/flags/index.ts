import { type Backend, notFound, type Respond } from '../backend';
import { remoteFlags } from './remoteFlags';

/** Feature flags: GET / with the client, distribution and environment in the query gives flag key to value. */
export function createFlags() {
  const answer =
    (flags: unknown): Respond =>
    ({ method, path, query }) => {
      if (method !== 'GET' || path !== '/') return notFound;
      const { client, distribution, environment } = query;
      const isForWallet = client === 'mobile' && distribution === 'main' && environment === 'prod';
      return isForWallet ? { body: flags } : { status: 400, body: { error: 'No flags for this client' } };
    };
  return {
    scenarios: { normal: answer(remoteFlags), empty: answer({}), wrong: answer(['assetsUnifyState']) },
  } satisfies Backend;
}
