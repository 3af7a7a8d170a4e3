import * as v from 'valibot';
import { createAuthenticatedUserStorage } from '../authenticated-user-storage';
import { requireProfile } from '../authentication';
import { type Backend, type BackendRequest, command, notFound, type Surroundings } from '../backend';
import { createPush } from '../push';
import { readInput } from '../readInput';
import { endpoints, type Route } from '../route';
import { Books } from './books';
import { type AssetName, assets } from './market';
import { traders } from './traders';

const PAGE = 20;
/** The feed's chain names, by chain id. */
const CHAINS: Record<string, string> = {
  'eip155:1': 'ethereum',
  'eip155:8453': 'base',
  'eip155:999': 'hyperliquid',
  'solana:5eykt4UsFv8P8NJdTREpY1vzqKqZKvdp': 'solana',
};
const SignalsSchema = v.looseObject({
  txAmountLimit: v.optional(v.number(), 1_000),
  mutedTraderProfileIds: v.optional(v.array(v.string()), []),
});
const TargetsSchema = v.object({ targets: v.array(v.string()) });

/** The social trading API: traders, their trades and followers. */
export function createSocial(world: Surroundings) {
  const books = new Books(world);
  const push = world.use(createPush);
  const storage = world.use(createAuthenticatedUserStorage);
  const follows = new Map<string, Set<string>>();
  const optedOut = new Set<string>();
  const followsOf = (profile: string) => follows.get(profile) ?? follows.set(profile, new Set()).get(profile)!;

  const signedIn =
    (route: (request: BackendRequest & { values: string[]; profile: string }) => ReturnType<Route>): Route =>
    async (request) =>
      route({ ...request, profile: await requireProfile(request) });
  const found = (body: unknown) => (body ? { body } : notFound);

  function trade({ trader, asset, usd, isEntry }: { trader: string; asset: AssetName; usd: number; isEntry: boolean }) {
    const made = books.add({ profileId: trader, asset, usd, isEntry, ageMs: 0 });
    if (!made) return undefined;
    const { username } = traders.find(({ profileId }) => profileId === trader)!;
    for (const [profile, followed] of follows) {
      if (!followed.has(trader)) continue;
      const signals = v.parse(SignalsSchema, storage.readSection(profile, 'socialAI') ?? {});
      if (usd < signals.txAmountLimit || signals.mutedTraderProfileIds.includes(trader)) continue;
      push.notify({
        profile,
        section: 'socialAI',
        title: username,
        message: `${isEntry ? 'Bought' : 'Sold'} ${assets[asset].tokenSymbol} for $${usd}`,
        data: { deeplink: `nembra://social-trader-position?positionId=${made.position.id}` },
      });
    }
    return made.position.id;
  }

  return {
    scenarios: {
      normal: endpoints({
        'GET /v1/leaderboard': signedIn(({ query, search }) => ({
          body: {
            traders: books.leaderboard({
              sort: query.sort,
              chains: search.getAll('chains'),
              limit: query.limit ? Number(query.limit) : undefined,
            }),
          },
        })),
        'GET /v1/traders/position/:id': signedIn(({ values }) => found(books.position(values[0]!))),
        'GET /v1/traders/:trader/profile': signedIn(({ values }) => {
          const profile = books.profile(values[0]!);
          const followerCount = [...follows.values()].filter((ids) => ids.has(profile?.profileId ?? '')).length;
          return found(profile && { ...profile, followerCount });
        }),
        'GET /v2/traders/:trader/positions/open': signedIn(({ values }) => ({
          body: { positions: books.positions(values[0]!, true) },
        })),
        'GET /v1/traders/:trader/positions/closed': signedIn(({ values }) => ({
          body: { positions: books.positions(values[0]!, false) },
        })),
        'GET /v1/traders/:trader/followers': signedIn(() => ({ body: { followers: [] } })),
        'GET /v1/feed': signedIn(({ query, search, profile }) => {
          const chains = search.getAll('chains').flatMap((id) => CHAINS[id] ?? []);
          const profileIds = query.scope === 'following' ? followsOf(profile) : undefined;
          const all = books.feed({ profileIds, chains });
          const start = query.olderThan ? all.findIndex(({ id }) => id === query.olderThan) + 1 : 0;
          const items = all.slice(start, start + Number(query.limit ?? PAGE));
          const hasMore = start + items.length < all.length;
          return { body: { items, pagination: hasMore ? { olderCursor: items.at(-1)?.id } : {} } };
        }),
        'GET /v1/users/me/following': signedIn(({ profile }) => ({
          body: { following: [...followsOf(profile)].flatMap((id) => books.profile(id) ?? []) },
        })),
        'PUT /v1/users/me/follows': signedIn(({ profile, body }) => {
          const { targets } = readInput(TargetsSchema, body);
          for (const id of targets) followsOf(profile).add(id);
          return { body: { targets } };
        }),
        'DELETE /v1/users/me/follows': signedIn(({ profile, search }) => {
          const targets = search.getAll('targets');
          for (const id of targets) followsOf(profile).delete(id);
          return { body: { targets } };
        }),
        'POST /v1/leaderboard/opt-out': signedIn(({ profile }) => {
          optedOut.add(profile);
          return { status: 204 };
        }),
        'POST /v1/leaderboard/opt-in': signedIn(({ profile }) => {
          optedOut.delete(profile);
          return { status: 204 };
        }),
        'POST /v1/notifications/preferences/cache-refresh': signedIn(() => ({ status: 204 })),
      }),
      empty: ({ path }) => ({
        body: { traders: [], positions: [], items: [], following: [], ...(path.endsWith('profile') && {}) },
      }),
      wrong: () => ({ body: { traders: 'all of them', positions: 7, items: [{ trade: 'yes' }] } }),
    },
    commands: {
      /** Makes a trader buy or sell, notifies followers who want it, and returns the position. */
      trade: command({
        input: v.object({
          trader: v.string(),
          asset: v.picklist(Object.keys(assets) as [AssetName, ...AssetName[]]),
          usd: v.number(),
          isEntry: v.optional(v.boolean(), true),
        }),
        run: trade,
        button: { label: 'A trader trades', example: { trader: 'trader-01', asset: 'coin', usd: 5000 } },
      }),
      readFollows: command({
        input: v.object({}),
        run: () =>
          [...follows].map(([profile, ids]) => ({ profile, following: [...ids], isOut: optedOut.has(profile) })),
      }),
    },
  } satisfies Backend;
}
