import { RouteNames } from '~/navigation/routes';
import { createStack, type ScreenTable } from '~/util/navigation/createStack';
import { addDeviceVerificationCodeScreenOptions as asSheet } from '~/util/navigation/nativeStackOptions';
import { BuildQuote } from './buildQuote/BuildQuote';
import { Checkout } from './checkout/Checkout';
import { ErrorDetailsModal } from './errors/ErrorDetailsModal';
import { HeadlessHost } from './headless/HeadlessHost';
import { PaymentSelectionModal } from './modals/PaymentSelectionModal';
import { ProviderSelectionModal } from './modals/ProviderSelectionModal';
import { SettingsModal } from './modals/SettingsModal';
import { TokenNotAvailableModal } from './modals/TokenNotAvailableModal';
import { AdditionalVerification } from './native/AdditionalVerification';
import { V2BankDetails } from './native/BankDetails';
import { BasicInfo } from './native/BasicInfo';
import { EnterAddress } from './native/EnterAddress';
import { EnterEmail } from './native/EnterEmail';
import { KycProcessing } from './native/KycProcessing';
import { KycWebView } from './native/KycWebView';
import { OrderProcessing } from './native/OrderProcessing';
import { OtpCode } from './native/OtpCode';
import { VerifyIdentity } from './native/VerifyIdentity';
import { EligibilityFailedModal, RampsServiceDisruptionModal, RampUnsupportedModal } from './notices/notices';
import { RegionSelector } from './region/RegionSelector';
import { HeadlessPlayground } from './settings/HeadlessPlayground';
import { RampSettings } from './settings/RampSettings';
import { TokenSelection } from './tokens/TokenSelection';

const { RAMP, SHEET } = RouteNames;

/** Notices that can open over any screen. */
export const RAMP_SHEETS: ScreenTable = {
  [SHEET.ELIGIBILITY_FAILED_MODAL]: { getComponent: () => EligibilityFailedModal },
  [SHEET.RAMPS_SERVICE_DISRUPTION_MODAL]: { getComponent: () => RampsServiceDisruptionModal },
  [SHEET.UNSUPPORTED_REGION_MODAL]: { getComponent: () => RampUnsupportedModal },
};

/** The screens of a purchase, from the token to the order. */
const BuyFlow = createStack({
  [RAMP.TOKEN_LIST]: { getComponent: () => TokenSelection },
  [RAMP.AMOUNT_INPUT]: { getComponent: () => BuildQuote },
  [RAMP.BUILD_QUOTE]: { getComponent: () => BuildQuote },
  [RAMP.REGION_SELECTOR]: { getComponent: () => RegionSelector },
  [RAMP.CHECKOUT]: { getComponent: () => Checkout },
  [RAMP.HEADLESS_HOST]: { getComponent: () => HeadlessHost },
  [RAMP.VERIFY_IDENTITY]: { getComponent: () => VerifyIdentity },
  [RAMP.ENTER_EMAIL]: { getComponent: () => EnterEmail },
  [RAMP.OTP_CODE]: { getComponent: () => OtpCode },
  [RAMP.BASIC_INFO]: { getComponent: () => BasicInfo },
  [RAMP.ENTER_ADDRESS]: { getComponent: () => EnterAddress },
  [RAMP.ADDITIONAL_VERIFICATION]: { getComponent: () => AdditionalVerification },
  [RAMP.KYC_WEB_VIEW]: { getComponent: () => KycWebView },
  [RAMP.KYC_PROCESSING]: { getComponent: () => KycProcessing },
  [RAMP.BANK_DETAILS]: { getComponent: () => V2BankDetails },
  [RAMP.ORDER_PROCESSING]: { getComponent: () => OrderProcessing },
});

const BuyModals = createStack(
  {
    [RAMP.MODALS.PROVIDER_SELECTION]: { getComponent: () => ProviderSelectionModal },
    [RAMP.MODALS.PAYMENT_SELECTION]: { getComponent: () => PaymentSelectionModal },
    [RAMP.MODALS.TOKEN_NOT_AVAILABLE]: { getComponent: () => TokenNotAvailableModal },
    [RAMP.MODALS.SETTINGS]: { getComponent: () => SettingsModal },
    [RAMP.MODALS.ERROR_DETAILS]: { getComponent: () => ErrorDetailsModal },
  },
  asSheet,
);

/** The purchase with its sheets. A purchase for another feature closes this whole stack at its end. */
export const TokenListRoutes = createStack({
  [RAMP.TOKEN_SELECTION_ROOT]: { getComponent: () => BuyFlow },
  [RAMP.MODALS.ID]: { getComponent: () => BuyModals, options: asSheet },
});

/** Part of the root navigator, because a payment's confirmation may start a purchase, and must stay open below it. */
export const RAMP_ROOT_SCREENS: ScreenTable = {
  [RAMP.HEADLESS_FLOW]: { getComponent: () => TokenListRoutes },
};

export const RAMP_SCREENS: ScreenTable = {
  [RAMP.TOKEN_SELECTION]: { getComponent: () => TokenListRoutes },
  [RAMP.SETTINGS]: { getComponent: () => RampSettings },
  [RAMP.HEADLESS_PLAYGROUND]: { getComponent: () => HeadlessPlayground },
};
