import type { AndroidBundle } from './AndroidBundle';
import { countCalls } from './countCalls';
import type { SimulatedAndroid, Work } from './SimulatedAndroid';
import { START_POINTS, type StartPoint } from './startPoints';

export type StartWork = Work & { calls: number };

/**
 * How much work a start may cause until each point. The engine's own instructions cannot be counted here; these counts
 * stand for them. Where one grows, every user waits longer.
 */
export const MOST_WORK: Record<StartPoint, StartWork> = {
  onboarding: { calls: 165_000, modulesDefined: 1850, addressesParsed: 5, storeChangesTold: 12, drawings: 8 },
  login: { calls: 130_000, modulesDefined: 1650, addressesParsed: 5, storeChangesTold: 10, drawings: 5 },
  home: { calls: 450_000, modulesDefined: 2450, addressesParsed: 15, storeChangesTold: 20, drawings: 15 },
};

export async function countStart(
  bundle: AndroidBundle,
  point: StartPoint,
): Promise<{ phone: SimulatedAndroid; work: StartWork }> {
  let takeCalls = () => 0;
  const phone = await START_POINTS[point](bundle, () => {
    takeCalls = countCalls();
  });
  return { phone, work: { ...phone.work, calls: takeCalls() } };
}
