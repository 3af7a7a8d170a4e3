import { ActivationNotice, InactiveMark, SpendableNote, useDeactivateItem } from '~/components/UI/AssetActivation';
import { useSwapButton } from '~/components/UI/Bridge';
import { EarnTokenSection } from '~/components/UI/Earn';
import { KusdConversionAssetOverviewCta } from '~/components/UI/Kusd';
import { MarketInsightsTokenSection } from '~/components/UI/MarketInsights';
import { MoneyTokenSection, useMoneyTokenButton } from '~/components/UI/Money';
import { PerpsTokenSection } from '~/components/UI/Perps';
import { PriceAlertBell } from '~/components/UI/PriceAlerts';
import { useQuickBuyButton } from '~/components/UI/QuickBuy';
import { useCashBuyItem } from '~/components/UI/Ramp';
import { TokenPageStar } from '~/components/UI/Watchlist';
import { type Hubs, OWN } from '~/util/tables';

export const TOKEN_PAGE_TABLES: Hubs['tokenPage'] = {
  headerButtons: {
    scamWarning: OWN,
    inactive: () => InactiveMark,
    stock: OWN,
    share: OWN,
    priceAlert: () => PriceAlertBell,
    star: () => TokenPageStar,
  },
  sections: {
    price: OWN,
    balance: OWN,
    money: () => MoneyTokenSection,
    kusd: () => KusdConversionAssetOverviewCta,
    earn: () => EarnTokenSection,
    spendable: () => SpendableNote,
    perps: () => PerpsTokenSection,
    insights: () => MarketInsightsTokenSection,
    activation: () => ActivationNotice,
    notices: OWN,
    details: OWN,
    security: OWN,
  },
  buttons: {
    quickBuy: () => useQuickBuyButton,
    swap: () => useSwapButton,
    send: OWN,
    receive: OWN,
    money: () => useMoneyTokenButton,
  },
  menuItems: {
    cashBuy: () => useCashBuyItem,
    viewExplorer: OWN,
    removeToken: OWN,
    'stellar-deactivate-trustline': () => useDeactivateItem,
  },
};
