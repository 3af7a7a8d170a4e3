/** The builds in which developers may choose another back end of the programme. */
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
