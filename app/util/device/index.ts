export * from './DeviceTraits';
export * from './scale';
