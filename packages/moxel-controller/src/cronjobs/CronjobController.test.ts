/*
 * Runs the controller on a fake clock and records the methods of the requests that it sends to
 * Moxels. The messenger answers with a cronjob permission built from the given jobs, and a plain
 * object plays the disk, so a second controller can start from what the first one stored. Each
 * test plans or installs jobs, moves the clock and compares the recorded calls.
 */
import { TestRootMessenger, type TestRootMessengerOf } from '@nembra/test-kit';
import { expect, it, onTestFinished, vi } from 'vitest';
import { CronjobController, type CronjobControllerMessenger, type CronjobControllerState } from './CronjobController';

const moxelId = 'npm:lamp';
const moxel = { id: moxelId } as never;

function startJobs(jobs: object[] = [], stored?: CronjobControllerState) {
  // A second start within one test keeps the running clock. Setting it back to midnight would undo
  // the pause that the test has just waited through.
  if (!vi.isFakeTimers()) vi.useFakeTimers({ now: Date.parse('2026-01-01T00:00:00Z') });
  onTestFinished(() => void vi.useRealTimers());
  const root: TestRootMessengerOf<CronjobControllerMessenger> = new TestRootMessenger();
  const called: string[] = [];
  const disk = { state: stored };
  root.answer({
    'PermissionController:getPermissions': () =>
      ({ 'endowment:cronjob': { caveats: [{ type: 'moxelCronjob', value: { jobs } }] } }) as never,
    'MoxelController:handleRequest': async ({ request }) => called.push(request.method),
  });
  const controller = new CronjobController({
    messenger: root.createChild('CronjobController', {
      actions: ['PermissionController:getPermissions', 'MoxelController:handleRequest'],
      events: ['moxelInstalled', 'moxelUpdated', 'moxelUninstalled', 'moxelEnabled', 'moxelDisabled'].map(
        (name) => `MoxelController:${name}` as 'MoxelController:moxelInstalled',
      ),
    }),
    stateManager: {
      getInitialState: () => disk.state,
      set: (state) => {
        disk.state = state;
      },
    },
  });
  onTestFinished(() => controller.destroy());
  // The schedule doubles as the method name, so the recorded calls show which schedule ran.
  const plan = (schedule: string, method = schedule) => controller.schedule({ moxelId, schedule, request: { method } });
  return { root, controller, called, disk, plan };
}

it('runs events once at their time, including distant ones', async () => {
  const { called, plan, controller } = startJobs();
  plan('2001-01-01T00:00:00Z', 'past');
  plan('PT0S', 'now');
  plan('PT30S');
  plan('P3D');
  const id = plan('PT10S', 'cancelled');
  // Another Moxel's id gets the same error as an unknown event, and the event stays.
  expect(() => controller.cancel('npm:other', id)).toThrow('was not found');
  controller.cancel(moxelId, id);
  // Even a past event waits for a timer, so nothing has run yet.
  expect(called).toEqual([]);
  await vi.advanceTimersByTimeAsync(31_000);
  expect(called).toEqual(['past', 'now', 'PT30S']);
  expect(controller.get(moxelId)).toHaveLength(1);
  // Three days exceed the longest timer, so this event depends on the half-daily checks to get
  // one.
  await vi.advanceTimersByTimeAsync(3 * 86_400_000);
  expect(called).toEqual(['past', 'now', 'PT30S', 'P3D']);
  expect(controller.get(moxelId)).toEqual([]);
});

it('keeps the events of other Moxels when one Moxel’s schedule is impossible or has only one date', async () => {
  // The first job has no valid date and is skipped. The second has a single date, so no next one
  // is found when it runs and its event is removed.
  const jobs = [
    { duration: 'P999999999Y', request: { method: 'beyond' } },
    { expression: '0 0 0 2 1 * 2026', request: { method: 'second of January' } },
  ];
  const { root, called, plan, controller } = startJobs(jobs);
  expect(() => plan('P999999999Y')).toThrow('too long');
  root.publishAs('MoxelController:moxelInstalled', moxel, 'nembra', false);
  plan('P2D');
  await vi.advanceTimersByTimeAsync(3 * 86_400_000);
  expect(called).toEqual(['second of January', 'P2D']);
  // The earlier events have run and are gone, so exactly 100 fit and the next one is refused.
  for (let index = 0; index < 100; index += 1) plan('P2D');
  expect(() => plan('P2D')).toThrow('too many');
  expect(() => controller.reschedule()).not.toThrow();
});

it('runs a manifest’s jobs repeatedly, and after a pause once for all missed runs', async () => {
  const jobs = [
    { expression: '*/10 * * * *', request: { method: 'tenth' } },
    { duration: 'PT0S', request: { method: 'endless' } },
  ];
  // The job of zero seconds is below the minimum interval and is never added, so only the other
  // one runs, at minutes 10 and 20.
  const first = startJobs(jobs);
  first.root.publishAs('MoxelController:moxelInstalled', moxel, 'nembra', false);
  await vi.advanceTimersByTimeAsync(20 * 60_000);
  expect(first.called).toEqual(['tenth', 'tenth']);

  first.root.publishAs('MoxelController:moxelDisabled', moxel);
  // The clock is now at 01:20, while the stored date still says 00:30.
  await vi.advanceTimersByTimeAsync(60 * 60_000);
  expect(first.called).toHaveLength(2);
  first.controller.destroy();

  const second = startJobs(jobs, first.disk.state);
  second.root.publishAs('MoxelController:moxelEnabled', moxel);
  // Enabling has already started the timer. This second pass must not add another, or the job
  // would run twice.
  second.controller.reschedule();
  await vi.advanceTimersByTimeAsync(1_000);
  // Six runs were missed, from 00:30 to 01:20, but one call makes up for them. The next is due at
  // 01:30.
  expect(second.called).toEqual(['tenth']);
  second.root.publishAs('MoxelController:moxelUninstalled', moxel);
  await vi.advanceTimersByTimeAsync(60 * 60_000);
  expect([second.called, second.disk.state]).toEqual([['tenth'], { events: {} }]);
});
