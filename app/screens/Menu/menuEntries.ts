/*
 * Describes the menu as data: one list of tiles and four named groups of further entries. An entry
 * carries a label key, an icon and a `target` route, and some add their own `open` function where
 * the press needs more than a route. Whether an entry is visible and what value it carries are
 * given as functions of the Redux state, so they follow the state at the time they are called. The
 * web page targets are different: `createWebviewNavDetails` runs once, when this module loads, so
 * their addresses are fixed from then on.
 */
import { type Destination, selectIsOffered } from '~/components/UI/DestinationRow';
import { openEarnTokenList } from '~/components/UI/Earn';
import { goToBuy } from '~/components/UI/Ramp';
import { useVornWalletRegistrationContext } from '~/components/UI/VornRegistration';
import { HelpLinks } from '~/constants/urls';
import { ReduxService } from '~/core/redux/ReduxService';
import { NavigationHolder } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { buildSettings } from '~/platform/build-settings';
import { openSupport, SETTINGS_ROWS } from '~/screens/Settings';
import { createWebviewNavDetails } from '~/screens/WebPage';
import { selectContacts } from '~/selectors/addressBookController';
import { selectIsCardOffered } from '~/selectors/cardController';
import { selectStablecoinLendingEnabledFlag } from '~/selectors/featureFlagController/earn';
import { selectEvmNetworkConfigurationsByChainId } from '~/selectors/networkController';
import { selectIsNotificationsFeatureEnabled, selectUnreadNotificationsCount } from '~/selectors/notificationServices';
import { selectBasicFunctionalityEnabled } from '~/selectors/settings';
import { RAMPS_BUY_CUF_SURFACE } from '~/util/ramps';
import { isVornDistribution } from '~/util/vorn';
import { AccountsMenuSelectorsIDs as IDs } from './testIds';

/** The main menu items, side by side. There is room for four. */
export const MENU_TILES: readonly Destination[] = [
  {
    label: 'homepage.actions.buy',
    iconName: 'Add',
    target: [RouteNames.RAMP.TOKEN_SELECTION],
    // The first argument is left undefined, so no particular token is passed, and the surface
    // tells the ramp code that the purchase began in this menu. `void` drops the result, so
    // nothing here waits for it or handles its failure.
    open: () => void goToBuy(undefined, { surface: RAMPS_BUY_CUF_SURFACE.ACCOUNTS_MENU }),
    testID: IDs.BUY_BUTTON,
  },
  {
    label: 'wallet.actions.earn',
    iconName: 'Plant',
    target: ['StakeModals'],
    // Without a navigation object the `&&` stops here and the press does nothing. The navigation
    // object and the store state are both read at the moment of the press, because neither may be
    // ready or current when this module loads.
    open: () =>
      NavigationHolder.navigation &&
      openEarnTokenList(NavigationHolder.navigation.navigate, ReduxService.store.getState()),
    testID: IDs.EARN_BUTTON,
    selectIsVisible: selectStablecoinLendingEnabledFlag,
  },
  {
    label: 'card.menu_entry',
    iconName: 'Card',
    target: [RouteNames.CARD.ROOT],
    testID: IDs.MANAGE_CARD,
    selectIsVisible: selectIsCardOffered,
  },
  {
    label: 'notifications.title',
    iconName: 'Notification',
    target: [RouteNames.NOTIFICATIONS.VIEW],
    testID: IDs.NOTIFICATIONS_BUTTON,
    selectIsVisible: selectIsNotificationsFeatureEnabled,
    // A count of 0 becomes undefined, so the tile has no value at all instead of a zero; 3 unread
    // notifications give 3.
    selectValue: (state) => selectUnreadNotificationsCount(state) || undefined,
  },
];

/** The menu items below the tiles; a feature folder adds its own entry here. A thin line separates the groups. */
export const MENU_ENTRIES: Record<'wallet' | 'discover' | 'vorn' | 'help', readonly Destination[]> = {
  wallet: [
    {
      label: 'protect_your_wallet.menu_entry',
      iconName: 'SecurityKey',
      target: ['SetPasswordFlow', { screen: 'AccountBackupStep1', params: { settingsBackup: true } }],
      testID: IDs.BACK_UP,
      // Offered as long as the flag is falsy, so the entry goes away once the backup is confirmed
      // and `seedphraseBackedUp` turns true.
      selectIsVisible: (state) => !state.user.seedphraseBackedUp,
    },
    {
      label: 'app_settings.title',
      iconName: 'Setting',
      target: [RouteNames.SETTINGS_VIEW],
      testID: IDs.SETTINGS,
      // Follows the settings rows themselves: one offered row is enough to show this entry, and if
      // every row is hidden, or the list is empty, `some` gives false and the entry is hidden as
      // well. A new settings row therefore needs no change here.
      selectIsVisible: (state) => SETTINGS_ROWS.some((row) => selectIsOffered(state, row)),
    },
    {
      label: 'app_settings.contacts_title',
      iconName: 'Contact',
      target: [RouteNames.SETTINGS.CONTACTS],
      testID: IDs.CONTACTS,
      // As with the unread notifications, an empty address book gives undefined and not 0.
      selectValue: (state) => selectContacts(state).length || undefined,
    },
    {
      label: 'networks.title',
      iconName: 'Hierarchy',
      target: [RouteNames.SETTINGS.NETWORKS_MANAGEMENT],
      testID: IDs.NETWORKS,
      // Counts the keys of the configurations, which are chain ids, so each chain counts once
      // however many endpoints it has. There is no fallback to undefined here, so an empty record
      // would give 0.
      selectValue: (state) => Object.keys(selectEvmNetworkConfigurationsByChainId(state)).length,
    },
    {
      label: 'permissions.sites_title',
      iconName: 'SecurityTick',
      target: [RouteNames.SETTINGS_VIEW, { screen: RouteNames.SETTINGS.PERMISSIONS }],
      testID: IDs.PERMISSIONS,
    },
    {
      label: 'reveal_credential.menu_entry',
      iconName: 'Key',
      target: [RouteNames.SETTINGS.REVEAL_PRIVATE_CREDENTIAL],
      testID: IDs.REVEAL_PHRASE,
    },
  ],

  discover: [
    {
      label: 'trending.title',
      iconName: 'Explore',
      target: [RouteNames.HOME_TABS, { screen: RouteNames.TRENDING_VIEW }],
      isBelow: true,
      testID: IDs.EXPLORE,
    },
    {
      label: 'browser.title',
      iconName: 'Global',
      target: [RouteNames.HOME_TABS, { screen: RouteNames.BROWSER.HOME }],
      isBelow: true,
      testID: IDs.BROWSER,
    },
    {
      label: 'rewards.title',
      iconName: 'Gift',
      target: [RouteNames.HOME_TABS, { screen: RouteNames.REWARDS_VIEW }],
      isBelow: true,
      testID: IDs.REWARDS,
      selectIsVisible: selectBasicFunctionalityEnabled,
    },
  ],

  vorn: [
    {
      label: 'vorn_registration.menu_entry',
      iconName: 'UserPlus',
      target: [RouteNames.VORN_WALLET_REGISTRATION],
      testID: IDs.VORN_REGISTRATION,
      selectIsVisible: isVornDistribution,
      // The registration status lives in a React context, which a selector over the Redux state
      // can't read, so this condition is a hook. The rules of hooks apply to it: whatever
      // component calls it must do so on every render, in the same order, and not only when
      // another condition holds.
      useIsVisible: () => useVornWalletRegistrationContext().status !== 'ready',
    },
    {
      label: 'yield.promotion.title',
      iconName: 'Chart',
      target: [RouteNames.VORN_PROMOTION],
      testID: IDs.PROMOTION_LEVELS,
      selectIsVisible: isVornDistribution,
    },
    {
      label: 'yield.zelk_community',
      iconName: 'People',
      target: createWebviewNavDetails({ url: buildSettings.zelkCommunityUrl }),
      testID: IDs.ZELK_COMMUNITY,
      selectIsVisible: isVornDistribution,
    },
    {
      label: 'vorn_announcements.menu_entry',
      iconName: 'Megaphone',
      target: [RouteNames.VORN_ANNOUNCEMENTS],
      testID: IDs.ANNOUNCEMENTS,
      selectIsVisible: isVornDistribution,
    },
  ],

  help: [
    {
      label: 'app_settings.contact_support',
      iconName: 'Help',
      target: createWebviewNavDetails({ url: HelpLinks.SUPPORT }),
      open: openSupport,
      testID: IDs.SUPPORT,
    },
    {
      label: 'about.request_feature',
      iconName: 'Megaphone',
      target: createWebviewNavDetails({ url: HelpLinks.FEATURE_REQUEST }),
      testID: IDs.REQUEST_FEATURE,
    },
    {
      label: 'about.title',
      iconName: 'Info',
      target: [RouteNames.SETTINGS_VIEW, { screen: RouteNames.SETTINGS.ABOUT }],
      testID: IDs.ABOUT_NEMBRA,
    },
  ],
};
