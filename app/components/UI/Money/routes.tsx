/*
 * Connects the route names of the money account to their screens and sheets. Most sheets are
 * gathered in one nested stack, which is itself a single entry of the screen table, while one
 * sheet has a table of its own. Each entry names its component through a function, so the
 * component is looked up when the function is called and not while the table is being built.
 */
import { RouteNames } from '~/navigation/routes';
import { createStack, type ScreenTable } from '~/util/navigation/createStack';
import { addDeviceVerificationCodeScreenOptions as asSheet } from '~/util/navigation/nativeStackOptions';
import { MoneyApiActivityDetailsView } from './activity/details/MoneyApiActivityDetailsView';
import { MoneyTransactionDetailsView } from './activity/details/MoneyTransactionDetailsView';
import { MoneyFirstTimeDepositView } from './onboarding/MoneyFirstTimeDepositView';
import { MoneyOnboardingViewGate } from './onboarding/MoneyOnboardingViewGate';
import { MoneyPotentialEarningsView } from './onboarding/MoneyPotentialEarningsView';
import { MoneyAddMoneySheet } from './sheets/MoneyAddMoneySheet';
import { MoneyLinkCardSheet, MoneyUnlinkCardSheet } from './sheets/MoneyCardSheets';
import { MoneyDeeplinkModal } from './sheets/MoneyDeeplinkModal';
import {
  MoneyApyInfoSheet,
  MoneyBalanceInfoSheet,
  MoneyEarnCryptoInfoSheet,
  MoneyEarningsInfoSheet,
  MoneyGeoBlockSheet,
} from './sheets/MoneyInfoSheets';
import { MoneyMoreSheet } from './sheets/MoneyMoreSheet';
import { MoneyTransferSheet } from './sheets/MoneyTransferSheet';
import { MoneySendToView } from './transfer/MoneySendToView';

export { MoneyTabScreenStack } from './MoneyTabScreenStack';

const { MONEY } = RouteNames;
const { MODALS } = MONEY;

/**
 * The sheets in this table belong to the nested stack, so code outside it reaches them as children
 * of `MODALS.ROOT`, with the sheet's name as the nested `screen`. A sheet that must open from
 * another navigator needs an entry in a table that is exported.
 */
const MoneyModals = createStack(
  {
    [MODALS.ADD_MONEY_SHEET]: { getComponent: () => MoneyAddMoneySheet },
    [MODALS.TRANSFER_SHEET]: { getComponent: () => MoneyTransferSheet },
    [MODALS.MORE_SHEET]: { getComponent: () => MoneyMoreSheet },
    [MODALS.APY_INFO_SHEET]: { getComponent: () => MoneyApyInfoSheet },
    [MODALS.BALANCE_INFO_SHEET]: { getComponent: () => MoneyBalanceInfoSheet },
    [MODALS.EARNINGS_INFO_SHEET]: { getComponent: () => MoneyEarningsInfoSheet },
    [MODALS.GEO_BLOCK_SHEET]: { getComponent: () => MoneyGeoBlockSheet },
    [MODALS.LINK_CARD_SHEET]: { getComponent: () => MoneyLinkCardSheet },
    [MODALS.UNLINK_CARD_SHEET]: { getComponent: () => MoneyUnlinkCardSheet },
    [MODALS.DEEPLINK_SHEET]: { getComponent: () => MoneyDeeplinkModal },
  },
  asSheet,
);

/** Opens above the confirmation of a deposit, which is outside the navigator of the other sheets. */
export const MONEY_SHEETS: ScreenTable = {
  [MODALS.EARN_CRYPTO_INFO_SHEET]: { getComponent: () => MoneyEarnCryptoInfoSheet },
};

/**
 * The full screens keep the default options of whichever navigator takes this table. Only the root
 * of the sheets sets its own, so that the whole nested stack is presented as a sheet above the
 * current screen.
 */
export const MONEY_SCREENS: ScreenTable = {
  [MONEY.ONBOARDING]: { getComponent: () => MoneyOnboardingViewGate },
  [MONEY.FIRST_TIME_DEPOSIT]: { getComponent: () => MoneyFirstTimeDepositView },
  [MONEY.POTENTIAL_EARNINGS]: { getComponent: () => MoneyPotentialEarningsView },
  [MONEY.SEND_TO]: { getComponent: () => MoneySendToView },
  [MONEY.TRANSACTION_DETAILS]: { getComponent: () => MoneyTransactionDetailsView },
  [MONEY.CARD_TRANSACTION_DETAILS]: { getComponent: () => MoneyApiActivityDetailsView },
  [MODALS.ROOT]: { getComponent: () => MoneyModals, options: asSheet },
};
