import ModalConfirmation from '~/component-library/components/Modals/ModalConfirmation';
import ModalMandatory from '~/component-library/components/Modals/ModalMandatory';
import { RouteNames } from '~/navigation/routes';
import type { ScreenTable } from '~/util/navigation/createStack';
import { SuccessErrorSheet } from './SuccessErrorSheet';
import { TooltipSheet } from './TooltipSheet';

/** The sheets and dialogs whose words come from whoever opens them. */
export const DIALOG_SCREENS: ScreenTable = {
  [RouteNames.SHEET.SUCCESS_ERROR_SHEET]: SuccessErrorSheet,
  [RouteNames.SHEET.TOOLTIP_MODAL]: TooltipSheet,
  [RouteNames.MODAL.MODAL_CONFIRMATION]: ModalConfirmation,
  [RouteNames.MODAL.MODAL_MANDATORY]: { component: ModalMandatory, options: { gestureEnabled: false } },
};
