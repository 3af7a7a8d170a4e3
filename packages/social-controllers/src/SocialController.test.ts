import { TestRootMessenger, type TestRootMessengerOf } from '@nembra/test-kit';
import { expect, it } from 'vitest';
import { SocialController, type SocialControllerMessenger } from './SocialController';

function start() {
  const root: TestRootMessengerOf<SocialControllerMessenger> = new TestRootMessenger();
  const readings: ((ids: string[]) => void)[] = [];
  const follows: ((failure?: Error) => void)[] = [];
  root.answer({
    'SocialService:fetchFollowing': async () => ({
      following: (await new Promise<string[]>((resolve) => readings.push(resolve))).map((profileId) => ({
        profileId,
        address: profileId,
      })),
    }),
    'SocialService:follow': async ({ targets }) => {
      await new Promise<void>((resolve, reject) => {
        follows.push((failure) => (failure ? reject(failure) : resolve()));
      });
      return { targets: [...targets] };
    },
  });
  const messenger = root.createChild('SocialController', {
    actions: ['SocialService:fetchFollowing', 'SocialService:follow'],
  });
  return { controller: new SocialController({ messenger }), readings, follows };
}

it('keeps a new follow when an older list arrives', async () => {
  const { controller, follows, readings } = start();
  const pressing = controller.followTrader('ada');
  const reading = controller.updateFollowing();
  await expect.poll(() => follows.length).toBe(1);
  follows[0]!();
  await pressing;
  readings[0]!([]);
  await reading;
  expect(controller.state.followingProfileIds).toEqual(['ada']);
});

it('ignores an older list after a newer one', async () => {
  const { controller, follows, readings } = start();
  const older = controller.updateFollowing();
  const pressing = controller.followTrader('ada');
  await expect.poll(() => follows.length).toBe(1);
  follows[0]!();
  await pressing;
  const newer = controller.updateFollowing();
  readings[1]!(['ada', 'bob']);
  await newer;
  readings[0]!([]);
  await older;
  expect(controller.state.followingProfileIds).toEqual(['ada', 'bob']);
});

it.each([
  { kind: 'stored, only its answer was lost', stored: ['ada'], isSaved: true },
  { kind: 'not stored', stored: [], isSaved: false },
])('asks what became of a follow that has failed: $kind', async ({ stored, isSaved }) => {
  const { controller, follows, readings } = start();
  const pressing = controller.followTrader('ada').then(
    () => true,
    () => false,
  );
  await expect.poll(() => follows.length).toBe(1);
  follows[0]!(new Error('The connection was lost'));
  await expect.poll(() => readings.length).toBe(1);
  readings[0]!(stored);
  expect(await pressing).toBe(isSaved);
  expect(controller.state.followingProfileIds).toEqual(stored);
});
