export { isVersionGatedFeatureFlag } from '@nembra/remote-feature-flag-controller';
export * from './client';
export * from './featureFlagNames';
export * from './parsers';
export * from './readFlags';
export * from './versionGates';
