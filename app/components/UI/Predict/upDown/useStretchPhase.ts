import { useReducer } from 'react';
import { useInterval } from '~/hooks/useInterval';
import { getStretchPhase, type Stretch, type StretchPhase } from './stretch';

/** Whether a period is coming, live or has ended. Only renders again when that changes. */
export function useStretchPhase(stretch: Pick<Stretch, 'startMs' | 'endMs'> | undefined): StretchPhase | undefined {
  const [, redraw] = useReducer((count: number) => count + 1, 0);
  const phase = stretch && getStretchPhase(stretch);
  useInterval(
    () => {
      if (stretch && getStretchPhase(stretch) !== phase) redraw();
    },
    { delay: phase && phase !== 'ended' ? 500 : undefined },
  );
  return phase;
}
