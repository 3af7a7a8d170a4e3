export { getEmptyNavHeader, getModalNavigationOptions, getNavbar } from './getNavbar';
