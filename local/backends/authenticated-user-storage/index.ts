/*
 * Stores JSON documents and delegations in memory, separately for each authenticated profile.
 * Saving notification preferences also updates an index of the addresses that a profile follows.
 * Through the functions beside the scenarios, other code can ask that index who follows an address
 * and read which channels a profile has switched on. Handlers resolve the profile from the request
 * before they touch its data.
 */
import * as v from 'valibot';
import { requireProfile } from '../authentication';
import { type Backend, notFound, type Surroundings } from '../backend';
import { readInput } from '../readInput';
import { endpoints, type Route } from '../route';

const PREFERENCES = '/api/v1/preferences/notifications';
/**
 * Loose objects keep keys that aren't named here, which is how readSection can return further
 * sections of the preferences.
 */
const PreferencesSchema = v.looseObject({
  walletActivity: v.looseObject({
    accounts: v.array(v.looseObject({ address: v.string(), enabled: v.boolean() })),
  }),
});
/**
 * A switch that is absent counts as off.
 */
const ChannelsSchema = v.looseObject({
  pushNotificationsEnabled: v.optional(v.boolean(), false),
  inAppNotificationsEnabled: v.optional(v.boolean(), false),
});

/**
 * Only the signature is required, because deletion finds a delegation by it; the rest is stored as
 * sent.
 */
const DelegationSchema = v.looseObject({ signedDelegation: v.looseObject({ signature: v.string() }) });

/** Keeps documents for each profile: notification preferences, the watchlist and delegations. Below /api/v1. */
export function createAuthenticatedUserStorage(world: Surroundings) {
  // The key is the profile followed by the path, so one map holds all kinds of documents.
  const documents = new Map<string, unknown>();
  /** For each profile, its addresses with the time at which notifications were switched on. */
  const notifyingSince = new Map<string, Map<string, number>>();
  const delegations = new Map<string, v.InferOutput<typeof DelegationSchema>[]>();

  // A PUT accepts any object, so the shape is checked on reading. A missing or misshapen document
  // gives undefined.
  const readPreferences = (profile: string) => {
    const { success, output } = v.safeParse(PreferencesSchema, documents.get(`${profile}${PREFERENCES}`));
    return success ? output : undefined;
  };
  // Rebuilds the index but keeps the earlier time of addresses that stay enabled. An address
  // switched on at 100 and saved again at 200 keeps 100; switched off at 300 and on at 400, it
  // starts at 400.
  function followSwitches(profile: string): void {
    const accounts = readPreferences(profile)?.walletActivity.accounts ?? [];
    const before = notifyingSince.get(profile);
    const enabled = accounts.filter((account) => account.enabled).map(({ address }) => address.toLowerCase());
    notifyingSince.set(profile, new Map(enabled.map((address) => [address, before?.get(address) ?? world.now()])));
  }

  const documentAt = (path: string): Record<string, Route> => ({
    [`GET ${path}`]: async (request) => {
      const document = documents.get(`${await requireProfile(request)}${path}`);
      return document === undefined ? notFound : { body: document };
    },
    [`PUT ${path}`]: async (request) => {
      const profile = await requireProfile(request);
      documents.set(`${profile}${path}`, readInput(v.looseObject({}), request.body));
      // This has to follow the write above, because followSwitches reads the stored document and
      // not the request.
      if (path === PREFERENCES) followSwitches(profile);
      return { status: 204 };
    },
  });

  return {
    scenarios: {
      normal: endpoints({
        ...documentAt(PREFERENCES),
        ...documentAt('/api/v1/watchlist/assets'),
        'GET /api/v1/delegations': async (request) => ({ body: delegations.get(await requireProfile(request)) ?? [] }),
        'POST /api/v1/delegations': async (request) => {
          const profile = await requireProfile(request);
          const added = readInput(DelegationSchema, request.body);
          // A delegation that is posted twice is kept twice.
          delegations.set(profile, [...(delegations.get(profile) ?? []), added]);
          return { status: 204 };
        },
        'DELETE /api/v1/delegations': async (request) => {
          const profile = await requireProfile(request);
          const { signature } = readInput(v.object({ signature: v.string() }), request.body);
          // Removes all delegations with this signature; if there are none, the answer is still
          // 204.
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
    /** The profiles that get notifications about an address, and since when. */
    listFollowers: (address: string) =>
      [...notifyingSince].flatMap(([profile, addresses]) => {
        const since = addresses.get(address.toLowerCase());
        return since === undefined ? [] : [{ profile, since }];
      }),
    // Includes profiles that have saved preferences without any enabled address, since their map
    // is then empty but present.
    listProfiles: () => [...notifyingSince.keys()],
    listNotifyingAddresses: () => new Set([...notifyingSince.values()].flatMap((addresses) => [...addresses.keys()])),
    /** A profile's preferences for one kind of notification. */
    readSection: (profile: string, section: string) => readPreferences(profile)?.[section],
    /** Whether a profile wants push notifications of this kind. */
    wantsPush: (profile: string, section: string) => {
      // A section that is missing fails the schema and so counts as no.
      const { success, output } = v.safeParse(ChannelsSchema, readPreferences(profile)?.[section]);
      return success && output.pushNotificationsEnabled;
    },
  } satisfies Backend;
}
