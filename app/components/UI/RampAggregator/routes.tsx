import { RouteNames } from '~/navigation/routes';
import { RampType } from '~/reducers/fiatOrders';
import { createStack, type ScreenTable, type Stack } from '~/util/navigation/createStack';
import { addDeviceVerificationCodeScreenOptions as asSheet } from '~/util/navigation/nativeStackOptions';
import { AggregatorAmount } from './amount/AggregatorAmount';
import { AssetSelector } from './amount/AssetSelector';
import { ProviderCheckout } from './checkout/ProviderCheckout';
import { FiatSelectorModal } from './modals/FiatSelectorModal';
import { FundActionMenu } from './modals/FundActionMenu';
import { AggregatorSettingsModal, IncompatibleAccountTokenModal, UnsupportedRegionModal } from './modals/notices';
import { PaymentMethodSelectorModal } from './modals/PaymentMethodSelectorModal';
import { RegionSelectorModal } from './modals/RegionSelectorModal';
import { Quotes } from './quotes/Quotes';
import { RampSDKProvider } from './sdk/RampSDKProvider';

const { MODAL, RAMP } = RouteNames;
const { MODALS } = RAMP;

const Screens = createStack({
  [RAMP.BUILD_QUOTE]: { getComponent: () => AggregatorAmount },
  [RAMP.ASSET_SELECTOR]: { getComponent: () => AssetSelector },
  [RAMP.QUOTES]: { getComponent: () => Quotes },
  [RAMP.PROVIDER_CHECKOUT]: { getComponent: () => ProviderCheckout },
});

const sheet = (
  getComponent: ScreenTable[keyof ScreenTable] extends { getComponent: infer Get } | undefined ? Get : never,
) => ({
  getComponent,
  options: asSheet,
});

const Flow = createStack({
  [RAMP.ID]: { getComponent: () => Screens },
  [MODALS.FIAT_SELECTOR]: sheet(() => FiatSelectorModal),
  [MODALS.PAYMENT_METHOD_SELECTOR]: sheet(() => PaymentMethodSelectorModal),
  [MODALS.REGION_SELECTOR]: sheet(() => RegionSelectorModal),
  [MODALS.INCOMPATIBLE_ACCOUNT_TOKEN]: sheet(() => IncompatibleAccountTokenModal),
  [MODALS.UNSUPPORTED_REGION]: sheet(() => UnsupportedRegionModal),
  [MODALS.AGGREGATOR_SETTINGS]: sheet(() => AggregatorSettingsModal),
});

/** Buying and selling use the same screens, but each has its own state. */
const flowOf = (rampType: RampType): Stack =>
  Object.assign(
    () => (
      <RampSDKProvider rampType={rampType}>
        <Flow />
      </RampSDKProvider>
    ),
    { screens: Flow.screens },
  );
const BuyFlow = flowOf(RampType.BUY);
const SellFlow = flowOf(RampType.SELL);

export const RAMP_AGGREGATOR_SCREENS: ScreenTable = {
  [RAMP.BUY]: { getComponent: () => BuyFlow },
  [RAMP.SELL]: { getComponent: () => SellFlow },
};

export const RAMP_AGGREGATOR_SHEETS: ScreenTable = {
  [MODAL.FUND_ACTION_MENU]: { getComponent: () => FundActionMenu },
};
