import type { EngineState } from '~/core/Engine/types';

export type EngineSliceState = {
  /** The last published state of each controller. A controller that has not published any is absent. */
  backgroundState: Partial<EngineState>;
};
