import { useEffect } from 'react';
import { useDispatch } from 'react-redux';
import { mainNavigatorReady } from '~/actions/navigation';
import { ACTIVITY_SCREENS } from '~/components/UI/Activity/routes';
import { ADD_ASSET_SCREENS } from '~/components/UI/AddAsset/routes';
import { ADD_DEVICE_SCREENS } from '~/components/UI/AddDevice/routes';
import { BROWSER_SCREENS } from '~/components/UI/Browser/routes';
import { CARD_SCREENS } from '~/components/UI/Card/routes';
import { DEFI_SCREENS } from '~/components/UI/DeFiPositions/routes';
import { EARN_SCREENS } from '~/components/UI/Earn/routes';
import { EXPLORE_SCREENS } from '~/components/UI/Explore/routes';
import { HARDWARE_WALLET_SCREENS } from '~/components/UI/HardwareWallet/routes';
import { KUSD_SCREENS } from '~/components/UI/Kusd/routes';
import { MARKET_INSIGHTS_SCREENS } from '~/components/UI/MarketInsights/routes';
import { MONEY_SCREENS } from '~/components/UI/Money/routes';
import { NETWORK_SCREENS } from '~/components/UI/Networks/routes';
import { NFT_SCREENS } from '~/components/UI/Nfts/routes';
import { NOTIFICATION_SCREENS } from '~/components/UI/Notifications/routes';
import { PERPS_SCREENS } from '~/components/UI/Perps/routes';
import { PREDICT_SCREENS } from '~/components/UI/Predict/routes';
import { PRICE_ALERT_SCREENS } from '~/components/UI/PriceAlerts/routes';
import { RAMP_SCREENS } from '~/components/UI/Ramp/routes';
import { RAMP_AGGREGATOR_SCREENS } from '~/components/UI/RampAggregator/routes';
import { RAMP_ORDER_SCREENS } from '~/components/UI/RampOrders/routes';
import { SDK_SCREENS } from '~/components/UI/SDK/routes';
import { SOCIAL_TRADING_SCREENS } from '~/components/UI/SocialTrading/routes';
import { TOKEN_DETAILS_SCREENS } from '~/components/UI/TokenDetails/routes';
import { TOKEN_LIST_SCREENS } from '~/components/UI/Tokens/routes';
import { VORN_ANNOUNCEMENT_SCREENS } from '~/components/UI/VornAnnouncements/routes';
import { VORN_REGISTRATION_SCREENS } from '~/components/UI/VornRegistration/routes';
import { VORN_YIELD_SCREENS } from '~/components/UI/VornYield/routes';
import { WATCHLIST_SCREENS } from '~/components/UI/Watchlist/routes';
import { WHATS_HAPPENING_SCREENS } from '~/components/UI/WhatsHappening/routes';
import { ACCOUNT_SCREENS } from '~/screens/Accounts/routes';
import { CONTACT_SCREENS } from '~/screens/Contacts/routes';
import { MENU_SCREENS } from '~/screens/Menu/routes';
import { SetPasswordFlow } from '~/screens/Onboarding/routes';
import { REVEAL_CREDENTIAL_SCREENS } from '~/screens/RevealCredential/routes';
import { SEND_SCREENS } from '~/screens/Send/routes';
import { SettingsFlow } from '~/screens/Settings/routes';
import { createStack } from '~/util/navigation/createStack';
import { BRIDGE_NAVIGATORS } from './BridgeNavigator';
import { HomeTabs } from './HomeTabs';
import { RouteNames } from './routes';

/** The tabs, and the screens and stacks that open above them. */
const MainScreens = createStack({
  [RouteNames.HOME_TABS]: { getComponent: () => HomeTabs },
  ...MENU_SCREENS,
  [RouteNames.SETTINGS_VIEW]: { getComponent: () => SettingsFlow },
  ...ACCOUNT_SCREENS,
  ...ADD_DEVICE_SCREENS,
  ...CONTACT_SCREENS,
  ...HARDWARE_WALLET_SCREENS,
  ...NETWORK_SCREENS,
  ...ACTIVITY_SCREENS,
  ...REVEAL_CREDENTIAL_SCREENS,
  SetPasswordFlow: { getComponent: () => SetPasswordFlow },
  ...VORN_REGISTRATION_SCREENS,
  ...VORN_ANNOUNCEMENT_SCREENS,
  ...VORN_YIELD_SCREENS,
  ...SDK_SCREENS,
  ...SEND_SCREENS,
  ...TOKEN_LIST_SCREENS,
  ...CARD_SCREENS,
  ...DEFI_SCREENS,
  ...EARN_SCREENS,
  ...EXPLORE_SCREENS,
  ...MONEY_SCREENS,
  ...KUSD_SCREENS,
  ...MARKET_INSIGHTS_SCREENS,
  ...NFT_SCREENS,
  ...NOTIFICATION_SCREENS,
  ...PERPS_SCREENS,
  ...PREDICT_SCREENS,
  ...PRICE_ALERT_SCREENS,
  ...SOCIAL_TRADING_SCREENS,
  ...WATCHLIST_SCREENS,
  ...WHATS_HAPPENING_SCREENS,
  ...TOKEN_DETAILS_SCREENS,
  ...ADD_ASSET_SCREENS,
  ...BRIDGE_NAVIGATORS,
  ...BROWSER_SCREENS,
  ...RAMP_AGGREGATOR_SCREENS,
  ...RAMP_ORDER_SCREENS,
  ...RAMP_SCREENS,
});

export const MainNavigator = Object.assign(
  function MainNavigator() {
    const dispatch = useDispatch();
    useEffect(() => {
      // Links that have arrived earlier are opened after this action.
      dispatch(mainNavigatorReady());
    }, [dispatch]);
    return <MainScreens />;
  },
  { screens: MainScreens.screens },
);
