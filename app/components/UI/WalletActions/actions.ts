/*
 * Holds the table of wallet actions and the function that runs one. ActionRows reads the table to
 * decide which rows to show and how, and the sheets call openAction once they have closed. Each
 * entry knows how to open its own feature, so a new action needs only an entry here and a test id.
 */
import type { IconName } from '@nembra/design-system';
import { openSwaps } from '~/components/UI/Bridge';
import { openEarnTokenList } from '~/components/UI/Earn';
import { perpsAction } from '~/components/UI/Perps';
import { predictAction } from '~/components/UI/Predict';
import { buyFromHome, goToSell } from '~/components/UI/Ramp';
import { ReduxService } from '~/core/redux/ReduxService';
import type { TextKey } from '~/locales/i18n';
import { NavigationHolder, type NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { openReceive } from '~/screens/Accounts';
import { handleSendPageNavigation, InitSendLocation } from '~/screens/Send';
import { selectBatchSellEnabled } from '~/selectors/featureFlagController';
import { selectStablecoinLendingEnabledFlag } from '~/selectors/featureFlagController/earn';
import type { RootState } from '~/store/types';
import { SwapBridgeNavigationLocation } from '~/util/swaps';
import { WalletActionsBottomSheetSelectorsIDs as ids } from './testIds';

export type WalletAction = {
  iconName: IconName;
  label: TextKey;
  description?: TextKey;
  /**
   * Also the React key and the name by which ActionRows finds the action again, so it must be
   * unique and free of commas.
   */
  testID: string;
  /** Also listed in the menu of the tab bar's Trade button. */
  isTrade?: boolean;
  /**
   * If not set, the row can't be pressed while the device is offline.
   */
  worksOffline?: boolean;
  /**
   * Runs inside a store selector, so it must be free of side effects. An action without it is
   * offered to everyone.
   */
  isOffered?(state: RootState): boolean;
  /**
   * Gets the main navigator's `navigate` and the state at the time of opening. Perps and Predict
   * receive it from the objects spread into their entries; these come last, so their fields win
   * over those written above them.
   */
  open(navigate: NavigationReference['navigate'], state: RootState): void;
};

/** All actions of the wallet, most common first. */
export const WALLET_ACTIONS: readonly WalletAction[] = [
  {
    iconName: 'Arrow2UpRight',
    label: 'homepage.actions.send',
    testID: ids.SEND_BUTTON,
    open: (navigate) => handleSendPageNavigation(navigate, { location: InitSendLocation.HomePage }),
  },
  {
    iconName: 'Received',
    label: 'homepage.actions.receive',
    testID: ids.RECEIVE_BUTTON,
    worksOffline: true,
    open: openReceive,
  },
  {
    iconName: 'Trade',
    label: 'homepage.actions.swap',
    description: 'wallet.actions.swap_description',
    testID: ids.SWAP_BUTTON,
    isTrade: true,
    open: (navigate, state) =>
      openSwaps(navigate, state, { location: SwapBridgeNavigationLocation.MainView, sourcePage: 'MainView' }),
  },
  {
    iconName: 'Layers',
    label: 'wallet.actions.batch_sell',
    testID: ids.BATCH_SELL_BUTTON,
    isTrade: true,
    isOffered: selectBatchSellEnabled,
    // Names the navigator first and the screen inside it second, since the token selection is
    // nested in the bridge's own navigator.
    open: (navigate) => navigate(RouteNames.BRIDGE.ROOT, { screen: RouteNames.BRIDGE.BATCH_SELL_TOKEN_SELECT }),
  },
  {
    iconName: 'Add',
    label: 'homepage.actions.buy',
    testID: ids.BUY_BUTTON,
    // Looks up buyFromHome.open at the press, not when the table is built.
    open: (navigate, state) => buyFromHome.open(navigate, state),
  },
  {
    iconName: 'Banknote',
    label: 'homepage.actions.sell',
    testID: ids.SELL_BUTTON,
    // Needs neither argument; `void` discards the result, as `open` promises to return nothing.
    open: () => void goToSell(),
  },
  {
    iconName: 'Plant',
    label: 'wallet.actions.earn',
    description: 'wallet.actions.earn_description',
    testID: ids.EARN_BUTTON,
    isTrade: true,
    isOffered: selectStablecoinLendingEnabledFlag,
    open: openEarnTokenList,
  },
  {
    iconName: 'Infinity',
    label: 'homepage.actions.perps',
    description: 'asset_overview.perps_description',
    testID: ids.PERPS_BUTTON,
    isTrade: true,
    ...perpsAction,
  },
  {
    iconName: 'Predictions',
    label: 'homepage.actions.predict',
    description: 'asset_overview.predict_description',
    testID: ids.PREDICT_BUTTON,
    isTrade: true,
    ...predictAction,
  },
];

/** Opens an action after the sheet has closed. It uses the main navigator, because the sheet belongs to another one. */
export function openAction({ open }: WalletAction): void {
  const { navigation } = NavigationHolder;
  // Without a navigator nothing happens. The state is read now, not taken from the render that
  // showed the row, so changes made in between count.
  if (navigation) open(navigation.navigate, ReduxService.store.getState());
}
