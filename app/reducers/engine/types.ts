import type { EngineState } from '~/core/Engine/types';

export type EngineSliceState = {
  /** What each controller last published. A controller that has not spoken yet is absent. */
  backgroundState: Partial<EngineState>;
};
