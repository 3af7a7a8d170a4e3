export * from './constants';
export { isTabBarVisible } from './isTabBarVisible';
export { TabBar, TabBar as default } from './TabBar';
