/*
 * Keeps entries in memory for as long as the back end exists, in one map that the endpoints and
 * the commands share. Requests work only on the profile that requireProfile returns, while the
 * commands see and write entries of all profiles.
 */
import * as v from 'valibot';
import { requireProfile } from '../authentication';
import { type Backend, command, notFound } from '../backend';
import { readInput } from '../readInput';
import { endpoints } from '../route';

/**
 * Keys are 64 hex digits in lower case, so they contain no slash that could blur the joined key of
 * the map.
 */
const EntrySchema = v.object({ key: v.pipe(v.string(), v.regex(/^[0-9a-f]{64}$/)), data: v.string() });
const PlacedEntrySchema = v.object({ profile: v.string(), feature: v.string(), ...EntrySchema.entries });

/** Stores encrypted entries of each profile, below /api/v1/userstorage. */
export function createUserStorage() {
  const entries = new Map<string, v.InferOutput<typeof PlacedEntrySchema>>();
  // An entry with the same profile, feature and key replaces the earlier one. `writeEntries` hands
  // this function to forEach, whose further arguments it ignores.
  const store = (entry: v.InferOutput<typeof PlacedEntrySchema>) =>
    entries.set(`${entry.profile}/${entry.feature}/${entry.key}`, entry);

  return {
    scenarios: {
      normal: endpoints({
        'GET /api/v1/userstorage/:feature': async (request) => {
          const profile = await requireProfile(request);
          const own = [...entries.values()].filter(
            (entry) => entry.profile === profile && entry.feature === request.values[0],
          );
          return { body: { entries: own.map(({ key, data }) => ({ key, data })) } };
        },
        'GET /api/v1/userstorage/:feature/:key': async (request) => {
          // The parts must be joined in the same order as in `store`: profile, feature, key.
          const entry = entries.get([await requireProfile(request), ...request.values].join('/'));
          return entry ? { body: { data: entry.data } } : notFound;
        },
        'PUT /api/v1/userstorage/:feature': async (request) => {
          const profile = await requireProfile(request);
          const sent = readInput(v.object({ entries: v.array(EntrySchema) }), request.body);
          // The profile and the feature come from the request itself and are placed after the
          // spread, so an entry cannot set them.
          for (const entry of sent.entries) store({ ...entry, profile, feature: request.values[0]! });
          return { status: 204 };
        },
      }),
      empty: ({ method }) => ({ body: method === 'GET' ? { entries: [] } : undefined }),
      // The key breaks the pattern and the data is a number. The one body has both `entries` and
      // `data`, so it serves the list and the single entry alike.
      wrong: () => ({ body: { entries: [{ key: '../other', data: 7 }], data: 'not sealed' } }),
    },
    commands: {
      /** All stored entries, as a curious back end sees them. */
      readEntries: command({ input: v.object({}), run: () => [...entries.values()] }),
      /** Writes forged entries, as a hostile back end could. */
      writeEntries: command({ input: v.array(PlacedEntrySchema), run: (forged) => forged.forEach(store) }),
    },
  } satisfies Backend;
}
