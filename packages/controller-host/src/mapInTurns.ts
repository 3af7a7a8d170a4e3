import { isYoungerThan } from './isYoungerThan';
import { wait } from './wait';

const TURN_MS = 8;

/**
 * Like `map`, for work that is slow on a phone: it pauses between items, so that the app can respond to presses and
 * draw.
 */
export async function mapInTurns<Item, Result>(
  items: readonly Item[],
  work: (item: Item) => Result,
): Promise<Result[]> {
  const results: Result[] = [];
  let turnBegan = Date.now();
  for (const item of items) {
    if (!isYoungerThan(TURN_MS, turnBegan)) {
      await wait(0);
      turnBegan = Date.now();
    }
    results.push(work(item));
  }
  return results;
}
