export * from './delivery/anonymousId';
export * from './delivery/createPlatformAdapter';
export * from './delivery/getPlatformAdapter';
export * from './events';
export * from './propertyValues';
export * from './trackClicks';
export * from './trackErrorAsAnalytics';
