export * from './appVersion';
export * from './chainIdTraits';
export { generateDeviceAnalyticsMetaData, generateDeviceAnalyticsMetaData as default } from './deviceMetaData';
export * from './userProfile';
