export { ICON_BY_TAB_BAR_ICON_KEY, LABEL_BY_TAB_BAR_ICON_KEY, TAB_BAR_HEIGHT, TabBarIconKey } from './constants';
export { isTabBarVisible } from './isTabBarVisible';
export { TabBar } from './TabBar';
