export { getEmptyNavHeader, getModalNavigationOptions, getNavbar, type NavbarOverrides } from './getNavbar';
