const LEAST_DISTANCE = 50;
const LEAST_SPEED = 500;

/** The step of a horizontal swipe: to the next tab (1), the previous one (-1) or none (0). */
export function swipeStep({ translationX, velocityX }: { translationX: number; velocityX: number }): number {
  'worklet';
  const isMeant = Math.abs(translationX) > LEAST_DISTANCE || Math.abs(velocityX) > LEAST_SPEED;
  if (!isMeant || translationX === 0) return 0;
  return translationX < 0 ? 1 : -1;
}
