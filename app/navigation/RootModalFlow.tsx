/*
 * Joins the sheet tables of the features into one stack and puts the compliance provider around
 * it. A caller navigates to the modal route and names the sheet as its nested `screen`, so a sheet
 * can be opened only if its table is spread into the stack here. The exported component is the
 * wrapper, not the stack itself. It therefore carries the stack's `screens` along, which code that
 * walks the tree, such as the test of the root navigator, reads to find the sheets.
 */
import { ACTIVITY_SHEETS } from '~/components/UI/Activity/routes';
import { BROWSER_SHEETS } from '~/components/UI/Browser/routes';
import { AccessRestrictedProvider } from '~/components/UI/Compliance';
import { CONSENT_SHEETS } from '~/components/UI/Consent/routes';
import { HARDWARE_STEPS_SHEETS } from '~/components/UI/HardwareSteps/routes';
import { MARKET_INSIGHTS_SHEETS } from '~/components/UI/MarketInsights/routes';
import { MONEY_SHEETS } from '~/components/UI/Money/routes';
import { NFT_SHEETS } from '~/components/UI/Nfts/routes';
import { PUSH_NOTIFICATION_SHEETS } from '~/components/UI/PushNotifications/routes';
import { QUICK_BUY_SHEETS } from '~/components/UI/QuickBuy/routes';
import { RAMP_SHEETS } from '~/components/UI/Ramp/routes';
import { RAMP_AGGREGATOR_SHEETS } from '~/components/UI/RampAggregator/routes';
import { RAMP_ORDER_SHEETS } from '~/components/UI/RampOrders/routes';
import { SeedphraseModal } from '~/components/UI/RecoveryPhrase';
import { REWARDS_SHEETS } from '~/components/UI/Rewards/routes';
import { SDK_SHEETS } from '~/components/UI/SDK/routes';
import { SOCIAL_TRADING_SHEETS } from '~/components/UI/SocialTrading/routes';
import { TOKEN_DETAILS_SHEETS } from '~/components/UI/TokenDetails/routes';
import { VORN_ANNOUNCEMENT_SHEETS } from '~/components/UI/VornAnnouncements/routes';
import { WALLET_ACTIONS_SHEETS } from '~/components/UI/WalletActions/routes';
import { DEEP_LINK_SHEETS } from '~/screens/DeepLink/routes';
import { DIALOG_SCREENS } from '~/screens/Dialogs/routes';
import { LOGIN_SHEETS } from '~/screens/Login/routes';
import { ONBOARDING_SHEETS } from '~/screens/Onboarding/routes';
import { PERMISSION_SHEETS } from '~/screens/Permissions/routes';
import { SETTINGS_SHEETS } from '~/screens/Settings/routes';
import { UPDATE_SHEETS } from '~/screens/UpdateNeeded/routes';
import { createStack } from '~/util/navigation/createStack';
import { addDeviceVerificationCodeScreenOptions } from '~/util/navigation/nativeStackOptions';
import { RouteNames } from './routes';

/**
 * The spreads form one object, so a name that occurs in two tables keeps only the later component,
 * without an error. Distinct names in the route table prevent this. The second argument is the
 * same options value that the root navigator sets on the route of this whole stack.
 */
const Sheets = createStack(
  {
    ...ACTIVITY_SHEETS,
    ...BROWSER_SHEETS,
    ...CONSENT_SHEETS,
    ...DEEP_LINK_SHEETS,
    ...DIALOG_SCREENS,
    ...HARDWARE_STEPS_SHEETS,
    ...LOGIN_SHEETS,
    ...SETTINGS_SHEETS,
    ...ONBOARDING_SHEETS,
    ...PERMISSION_SHEETS,
    ...MARKET_INSIGHTS_SHEETS,
    ...MONEY_SHEETS,
    ...NFT_SHEETS,
    ...PUSH_NOTIFICATION_SHEETS,
    ...QUICK_BUY_SHEETS,
    ...RAMP_SHEETS,
    ...RAMP_AGGREGATOR_SHEETS,
    ...RAMP_ORDER_SHEETS,
    ...REWARDS_SHEETS,
    ...SDK_SHEETS,
    ...SOCIAL_TRADING_SHEETS,
    ...TOKEN_DETAILS_SHEETS,
    ...UPDATE_SHEETS,
    ...VORN_ANNOUNCEMENT_SHEETS,
    ...WALLET_ACTIONS_SHEETS,
    [RouteNames.SHEET.SEEDPHRASE_MODAL]: { getComponent: () => SeedphraseModal },
  },
  addDeviceVerificationCodeScreenOptions,
);

/**
 * Adds the compliance screening to the sheets: they are outside of the signed-in part of the tree, and some start
 * actions that the screening can block.
 */
function ScreenedSheets() {
  // The provider is outside of the stack, so one instance serves all sheets and stays mounted
  // while one sheet replaces another.
  return (
    <AccessRestrictedProvider>
      <Sheets />
    </AccessRestrictedProvider>
  );
}

/** Sheets and small modals that any screen can open. The screen below stays visible. */
export const RootModalFlow = Object.assign(ScreenedSheets, { screens: Sheets.screens });
