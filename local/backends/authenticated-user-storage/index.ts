import * as v from 'valibot';
import { requireProfile } from '../authentication';
import { type Backend, notFound } from '../backend';
import { readInput } from '../readInput';
import { endpoints, type Route } from '../route';

const DelegationSchema = v.looseObject({ signedDelegation: v.looseObject({ signature: v.string() }) });

/** Keeps documents for each profile: notification preferences, the watchlist and delegations. Below /api/v1. */
export function createAuthenticatedUserStorage() {
  const documents = new Map<string, unknown>();
  const delegations = new Map<string, v.InferOutput<typeof DelegationSchema>[]>();

  const documentAt = (path: string): Record<string, Route> => ({
    [`GET ${path}`]: async (request) => {
      const document = documents.get(`${await requireProfile(request)}${path}`);
      return document === undefined ? notFound : { body: document };
    },
    [`PUT ${path}`]: async (request) => {
      documents.set(`${await requireProfile(request)}${path}`, readInput(v.looseObject({}), request.body));
      return { status: 204 };
    },
  });

  return {
    scenarios: {
      normal: endpoints({
        ...documentAt('/api/v1/preferences/notifications'),
        ...documentAt('/api/v1/watchlist/assets'),
        'GET /api/v1/delegations': async (request) => ({ body: delegations.get(await requireProfile(request)) ?? [] }),
        'POST /api/v1/delegations': async (request) => {
          const profile = await requireProfile(request);
          const added = readInput(DelegationSchema, request.body);
          delegations.set(profile, [...(delegations.get(profile) ?? []), added]);
          return { status: 204 };
        },
        'DELETE /api/v1/delegations': async (request) => {
          const profile = await requireProfile(request);
          const { signature } = readInput(v.object({ signature: v.string() }), request.body);
          const kept = (delegations.get(profile) ?? []).filter(
            ({ signedDelegation }) => signedDelegation.signature !== signature,
          );
          delegations.set(profile, kept);
          return { status: 204 };
        },
      }),
      empty: ({ path }) => (path.endsWith('delegations') ? { body: [] } : notFound),
      wrong: () => ({ body: { walletActivity: 7, assets: 'all' } }),
    },
  } satisfies Backend;
}
