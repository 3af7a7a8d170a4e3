export * from './ScreenOrientationService';
export * from './useScreenOrientation';
