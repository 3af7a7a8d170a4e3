export { DeviceTraits, getScreenDimensions } from './DeviceTraits';
export { IPHONE_6_HEIGHT, IPHONE_6_WIDTH, scale, scaleVertical } from './scale';
