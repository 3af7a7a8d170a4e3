import { RouteNames } from '~/navigation/routes';
import { createStack, type ScreenTable } from '~/util/navigation/createStack';
import { addDeviceVerificationCodeScreenOptions as asSheet } from '~/util/navigation/nativeStackOptions';
import { CardConfirmModal } from './frame/CardConfirmModal';
import { CardHome } from './home/CardHome';
import { SpendingLimit } from './limit/SpendingLimit';
import { ImmersveLimit } from './onboarding/immersve/ImmersveLimit';
import { RegionSelectorModal } from './onboarding/RegionSelectorModal';
import { CardOnboardingRoutes } from './onboarding/routes';
import { ChooseYourCard } from './order/ChooseYourCard';
import { DaimoPayModal } from './order/DaimoPayModal';
import { OrderCompleted } from './order/OrderCompleted';
import { RecurringFeeModal } from './order/RecurringFeeModal';
import { ReviewOrder } from './order/ReviewOrder';
import { ConfirmCardPin } from './pin/ConfirmCardPin';
import { SetCardPin } from './pin/SetCardPin';
import { Cashback } from './redeem/Cashback';
import { CreditRedeem } from './redeem/CreditRedeem';
import { CreditBalanceTooltipSheet, CreditRefundTooltipSheet } from './redeem/creditSheets';
import { AddFundsSheet } from './sheets/AddFundsSheet';
import { AssetSelectionSheet } from './sheets/AssetSelectionSheet';
import { LegalSheet } from './sheets/LegalSheet';
import { PasswordBottomSheet } from './sheets/PasswordBottomSheet';
import { ViewPinBottomSheet } from './sheets/ViewPinBottomSheet';
import { CardAuthentication } from './signIn/CardAuthentication';
import { CardTransactionDetails } from './transactions/CardTransactionDetails';
import { CardTransactions } from './transactions/CardTransactions';

const { CARD } = RouteNames;

/** One entry for each screen of the card. */
const MainRoutes = createStack({
  [CARD.HOME]: { getComponent: () => CardHome },
  [CARD.AUTHENTICATION]: { getComponent: () => CardAuthentication },
  [CARD.TRANSACTIONS]: { getComponent: () => CardTransactions },
  [CARD.TRANSACTION_DETAILS]: { getComponent: () => CardTransactionDetails },
  [CARD.SPENDING_LIMIT]: { getComponent: () => SpendingLimit },
  [CARD.ACCOUNT_LIMIT]: { getComponent: () => ImmersveLimit },
  [CARD.CASHBACK]: { getComponent: () => Cashback },
  [CARD.CREDIT_REDEEM]: { getComponent: () => CreditRedeem },
  [CARD.CHOOSE_YOUR_CARD]: { getComponent: () => ChooseYourCard },
  [CARD.REVIEW_ORDER]: { getComponent: () => ReviewOrder },
  [CARD.ORDER_COMPLETED]: { getComponent: () => OrderCompleted },
  [CARD.SET_PIN]: { getComponent: () => SetCardPin },
  [CARD.CONFIRM_PIN]: { getComponent: () => ConfirmCardPin },
  [CARD.ONBOARDING.ROOT]: { getComponent: () => CardOnboardingRoutes },
});

/** The sheets that can open above any of these screens. */
const CardModalsRoutes = createStack(
  {
    [CARD.MODALS.CONFIRM_MODAL]: { getComponent: () => CardConfirmModal },
    [CARD.MODALS.PASSWORD]: { getComponent: () => PasswordBottomSheet },
    [CARD.MODALS.VIEW_PIN]: { getComponent: () => ViewPinBottomSheet },
    [CARD.MODALS.ADD_FUNDS]: { getComponent: () => AddFundsSheet },
    [CARD.MODALS.ASSET_SELECTION]: { getComponent: () => AssetSelectionSheet },
    [CARD.MODALS.LEGAL]: { getComponent: () => LegalSheet },
    [CARD.MODALS.DAIMO_PAY]: { getComponent: () => DaimoPayModal },
    [CARD.MODALS.RECURRING_FEE]: { getComponent: () => RecurringFeeModal },
    [CARD.MODALS.CREDIT_BALANCE]: { getComponent: () => CreditBalanceTooltipSheet },
    [CARD.MODALS.CREDIT_REFUND]: { getComponent: () => CreditRefundTooltipSheet },
    [CARD.MODALS.REGION_SELECTOR]: { getComponent: () => RegionSelectorModal },
  },
  asSheet,
);

const CardRoutes = createStack({
  [CARD.HOME]: { getComponent: () => MainRoutes },
  [CARD.MODALS.ID]: { getComponent: () => CardModalsRoutes, options: asSheet },
});

export const CARD_SCREENS: ScreenTable = { [CARD.ROOT]: { getComponent: () => CardRoutes } };
