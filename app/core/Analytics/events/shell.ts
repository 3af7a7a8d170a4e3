export const shellEvents = {
  ACTION_BUTTON_CLICKED: 'Action Button Clicked',
  DEEP_LINK_USED: 'Deep Link Used',
  ERROR: 'Error',
  EXTERNAL_LINK_CLICKED: 'External Link Clicked',
  FORCE_UPGRADE_UPDATE_TO_THE_LATEST_VERSION_CLICKED: 'Force Upgrade Update To The Latest Version Clicked',
  HOME_VIEWED: 'Home Viewed',
  NAVIGATION_TAPS_GET_HELP: 'Navigation Taps Get Help',
  NAVIGATION_TAPS_LOGOUT: 'Navigation Taps Logout',
  NAVIGATION_TAPS_VIEW_ETHERSCAN: 'Navigation Taps View Etherscan',
} as const;
