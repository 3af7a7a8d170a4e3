import type { CronjobControllerState } from '@nembra/moxel-controller';
import { type CreatedActions, createSliceReducer } from '~/reducers/createSliceReducer';

/** What Moxels have planned. It lies here and not in a file of its controller's, so that no screen hears of each change. */
export type CronjobSliceState = { storage?: CronjobControllerState };

type Action = CreatedActions<typeof import('~/actions/cronjobController')>;

export const cronjobControllerReducer = createSliceReducer<CronjobSliceState, Action>(
  {},
  { SET_CRONJOB_CONTROLLER_STATE: ({ state }) => ({ storage: state }) },
);
