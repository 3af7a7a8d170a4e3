import { expect, it, vi } from 'vitest';
import { RouteNames } from '~/navigation/routes';
import { markPerpsModeSelectionCompleted, openPerpsModeSelectionIfNeeded } from './modeSelection';

const build = vi.hoisted(() => ({ isVorn: true }));
vi.mock('~/util/vorn', () => ({ isVornDistribution: () => build.isVorn }));

it('asks for the view mode until the user has chosen, and never in a build with VORN', async () => {
  const navigate = vi.fn();
  expect(await openPerpsModeSelectionIfNeeded({ navigate })).toBe(false);
  build.isVorn = false;
  expect(await openPerpsModeSelectionIfNeeded({ navigate })).toBe(true);
  expect(navigate).toHaveBeenCalledExactlyOnceWith(RouteNames.PERPS.MODALS.ROOT, {
    screen: RouteNames.PERPS.MODALS.MODE_SELECTION,
    params: { entry: 'trade', source: 'trade_menu_action' },
  });
  await markPerpsModeSelectionCompleted();
  expect(await openPerpsModeSelectionIfNeeded({ navigate })).toBe(false);
});
