import type { PerpsOrderObstacle } from '../order/useOrderFigures';

export type OrderNotice = { id: string; variant: 'banner' | 'inline'; message: string };

/** The first of these hides all other messages. */
const LOUD = ['reduce-only', 'margin', 'limit-price'] as const;

/** The messages for everything that prevents the order. */
export function getBlockingNotices(obstacles: readonly PerpsOrderObstacle[]): OrderNotice[] {
  for (const id of LOUD) {
    const loud = obstacles.find(({ kind }) => kind === id);
    if (loud) return [{ id, variant: 'banner', message: loud.message }];
  }
  return obstacles.map(({ message }, index) => ({ id: `validation-${index}`, variant: 'inline', message }));
}
