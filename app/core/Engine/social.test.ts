import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import { startAppWorld } from '~/test/startAppWorld';
import type { RunningWallet } from '~/test/startEngine';

let place: Awaited<ReturnType<typeof startAppWorld<[1]>>>;
let wallet: RunningWallet;

beforeAll(async () => {
  place = await startAppWorld(1);
  wallet = await (await import('~/test/startEngine')).startEngine();
});
afterAll(async () => {
  await wallet?.Engine.destroyEngine();
  await place.world.stop();
});

const controller = () => wallet.Engine.context.SocialController;
const readFollows = async () => {
  const [own] = (await place.control.run('social', 'readFollows', {})) as { following: string[] }[];
  return own?.following ?? [];
};

it('reads traders, their positions and their trades, which agree with each other', async () => {
  const { SocialService } = wallet.Engine.context;
  const { traders } = await SocialService.fetchLeaderboard({ sort: 'pnl7d', chains: ['ethereum'], limit: 5 });
  expect(traders).toHaveLength(5);
  expect(traders.map(({ pnl }) => pnl ?? 0)).toEqual(traders.map(({ pnl }) => pnl ?? 0).sort((a, b) => b - a));
  const { positions } = await SocialService.fetchOpenPositions({ addressOrId: 'trader-02' });
  const long = positions.find(({ trades }) => trades.length >= 200);
  expect(await SocialService.fetchPositionById(long!)).toEqual(long);
  const first = await SocialService.fetchFeed({ limit: 10 });
  const second = await SocialService.fetchFeed({ limit: 10 }, first.pagination?.olderCursor ?? undefined);
  expect(new Set([...first.items!, ...second.items!].map(({ id }) => id)).size).toBe(20);
});

it('ends in the state of the last press, also at the back end, and undoes a refused one', async () => {
  await Promise.all([
    controller().followTrader('trader-03'),
    controller().unfollowTrader('trader-03'),
    controller().followTrader('trader-03'),
  ]);
  expect([controller().state.followingProfileIds, await readFollows()]).toEqual([['trader-03'], ['trader-03']]);

  const reading = controller().updateFollowing();
  const pressing = controller().followTrader('trader-04');
  await Promise.all([reading, pressing]);
  expect(controller().state.followingProfileIds).toEqual(['trader-03', 'trader-04']);

  await place.control.setScenario('social', 'wrong');
  const refused = controller().unfollowTrader('trader-03');
  expect(controller().state.followingProfileIds).toEqual(['trader-04']);
  await expect(refused).rejects.toThrow('unknown form');
  expect([...controller().state.followingProfileIds].sort()).toEqual(['trader-03', 'trader-04']);
  await place.control.setScenario('social', 'normal');
  await controller().updateFollowing();
  expect(controller().state.followingProfileIds).toEqual(await readFollows());
});

it('forgets the followed traders with the wallet', async () => {
  const late = controller().updateFollowing();
  controller().clearState();
  await late;
  expect(controller().state.followingProfileIds).toEqual([]);
  await vi.waitFor(async () => expect(await readFollows()).toHaveLength(2));
});
