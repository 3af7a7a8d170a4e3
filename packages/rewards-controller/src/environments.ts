/** The builds whose developers may have the wallet look for the programme elsewhere. */
export const REWARDS_ENV_CHANGE_ALLOWED: readonly string[] = [
  'dev',
  'e2e',
  'local',
  'pre-release',
  'exp',
  'beta',
  'rc',
  'test',
];

export const canChangeRewardsEnvUrl = (environment = ''): boolean => REWARDS_ENV_CHANGE_ALLOWED.includes(environment);
