import type { CronjobControllerState } from '@nembra/moxel-controller';

export const setCronjobControllerState = (state: CronjobControllerState) =>
  ({ type: 'SET_CRONJOB_CONTROLLER_STATE', state }) as const;
