import { openSwaps } from '~/components/UI/Bridge';
import { DeFiPositionsSection, useDeFiSlice } from '~/components/UI/DeFiPositions';
import { HomepageDiscoveryPills } from '~/components/UI/DiscoveryPills';
import { ExploreButton } from '~/components/UI/Explore';
import { FirstStepsSection } from '~/components/UI/FirstSteps';
import { GrowthBannerSection } from '~/components/UI/HomeBanners';
import { CashSection } from '~/components/UI/Kusd';
import { MoneyApyTag, MoneySection, openMoneyTab } from '~/components/UI/Money';
import { useMoneySlice } from '~/components/UI/MoneyAccount';
import { NetworkConnectionBanner } from '~/components/UI/Networks';
import { NftsSection } from '~/components/UI/Nfts';
import { HomepagePerpsHomeSlot, openPerps, perpsAction, usePerpsSlice } from '~/components/UI/Perps';
import { PredictHomepageSection, predictAction, usePredictSlice } from '~/components/UI/Predict';
import { buyFromHome, goToSell } from '~/components/UI/Ramp';
import { tradersAction } from '~/components/UI/SocialTrading';
import { TokensSection } from '~/components/UI/Tokens';
import { VornRegistrationNotice } from '~/components/UI/VornRegistration';
import { WatchlistSection } from '~/components/UI/Watchlist';
import { WhatsHappeningSection } from '~/components/UI/WhatsHappening';
import { ReduxService } from '~/core/redux/ReduxService';
import { RouteNames } from '~/navigation/routes';
import { openReceive } from '~/screens/Accounts';
import { MenuButton, ScanButton } from '~/screens/Menu';
import { BackupAlert } from '~/screens/Onboarding';
import { handleSendPageNavigation, InitSendLocation } from '~/screens/Send';
import { SwapBridgeNavigationLocation } from '~/util/swaps';
import { type Hubs, OWN } from '~/util/tables';

export const HOME_TABLES: Hubs['home'] = {
  headerButtons: {
    explore: () => ExploreButton,
    scanner: () => ScanButton,
    menu: () => MenuButton,
  },
  slices: {
    money: () => ({ useSlice: useMoneySlice, open: () => openMoneyTab('balance_breakdown'), ApyTag: MoneyApyTag }),
    tokens: OWN,
    perps: () => ({
      useSlice: usePerpsSlice,
      open: (navigate) => openPerps(navigate, ReduxService.store.getState()),
    }),
    predict: () => ({
      useSlice: usePredictSlice,
      open: (navigate) => navigate(RouteNames.PREDICT.ROOT, { screen: RouteNames.PREDICT.POSITIONS }),
    }),
    defi: () => ({ useSlice: useDeFiSlice, open: (navigate) => navigate(RouteNames.WALLET.DEFI_FULL_VIEW) }),
  },
  actions: {
    buy: () => buyFromHome,
    sell: () => ({ open: () => void goToSell() }),
    send: () => ({ open: (navigate) => handleSendPageNavigation(navigate, { location: InitSendLocation.HomePage }) }),
    receive: () => ({ open: openReceive, worksOffline: true }),
    swap: () => ({
      open: (navigate, state) =>
        openSwaps(navigate, state, { location: SwapBridgeNavigationLocation.MainView, sourcePage: 'MainView' }),
    }),
    perps: () => perpsAction,
    predict: () => predictAction,
    traders: () => tradersAction,
  },
  notices: {
    backup: () => BackupAlert,
    networkConnection: () => NetworkConnectionBanner,
    vornRegistration: () => VornRegistrationNotice,
  },
  sections: {
    tokens: () => TokensSection,
    money: () => MoneySection,
    firstSteps: () => FirstStepsSection,
    banner: () => GrowthBannerSection,
    pills: () => HomepageDiscoveryPills,
    perps: () => HomepagePerpsHomeSlot,
    predictions: () => PredictHomepageSection,
    cash: () => CashSection,
    defi: () => DeFiPositionsSection,
    nfts: () => NftsSection,
    watchlist: () => WatchlistSection,
    whatsHappening: () => WhatsHappeningSection,
    more: OWN,
  },
};
