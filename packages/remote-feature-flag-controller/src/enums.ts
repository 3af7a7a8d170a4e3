// The flag service uses these values to identify clients: never change one.
export const ClientType = { Extension: 'extension', Mobile: 'mobile' } as const;
export type ClientType = (typeof ClientType)[keyof typeof ClientType];

export const DistributionType = { Main: 'main', Alembo: 'alembo', Beta: 'beta' } as const;
export type DistributionType = (typeof DistributionType)[keyof typeof DistributionType];

export const EnvironmentType = {
  Production: 'prod',
  ReleaseCandidate: 'rc',
  Development: 'dev',
  Beta: 'beta',
  Test: 'test',
  Exp: 'exp',
} as const;
export type EnvironmentType = (typeof EnvironmentType)[keyof typeof EnvironmentType];

/** The form of the value of a flag that is split among users. */
export enum ThresholdVersion {
  /** The group's value itself, instead of a record with the group's name and value. */
  DirectValue = 2,
}
