import type { CronjobControllerState } from '@nembra/moxel-controller';
import { type CreatedActions, createSliceReducer } from '~/reducers/createSliceReducer';

/**
 * The scheduled jobs of Moxels. They are kept here instead of in the controller's own state, so that changes do not
 * update any screen.
 */
export type CronjobSliceState = { storage?: CronjobControllerState };

type Action = CreatedActions<typeof import('~/actions/cronjobController')>;

export const cronjobControllerReducer = createSliceReducer<CronjobSliceState, Action>(
  {},
  { SET_CRONJOB_CONTROLLER_STATE: ({ state }) => ({ storage: state }) },
);
