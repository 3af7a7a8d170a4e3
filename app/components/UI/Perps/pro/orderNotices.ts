import type { PerpsOrderObstacle } from '../order/useOrderFigures';

export type OrderNotice = { id: string; variant: 'banner' | 'inline'; message: string };

/** The first of these hides all others: nothing else matters before it is settled. */
const LOUD = ['reduce-only', 'margin', 'limit-price'] as const;

/** What the form says of all that keeps an order from being placed. */
export function getBlockingNotices(obstacles: readonly PerpsOrderObstacle[]): OrderNotice[] {
  for (const id of LOUD) {
    const loud = obstacles.find(({ kind }) => kind === id);
    if (loud) return [{ id, variant: 'banner', message: loud.message }];
  }
  return obstacles.map(({ message }, index) => ({ id: `validation-${index}`, variant: 'inline', message }));
}
