import { ModalConfirmation } from '~/component-library/components/Modals/ModalConfirmation';
import { ModalMandatory } from '~/component-library/components/Modals/ModalMandatory';
import { RouteNames } from '~/navigation/routes';
import type { ScreenTable } from '~/util/navigation/createStack';
import { SuccessErrorSheet } from './SuccessErrorSheet';
import { TooltipSheet } from './TooltipSheet';

/** Generic sheets and dialogs, whose texts are passed by their callers. */
export const DIALOG_SCREENS: ScreenTable = {
  [RouteNames.SHEET.SUCCESS_ERROR_SHEET]: { getComponent: () => SuccessErrorSheet },
  [RouteNames.SHEET.TOOLTIP_MODAL]: { getComponent: () => TooltipSheet },
  [RouteNames.MODAL.MODAL_CONFIRMATION]: { getComponent: () => ModalConfirmation },
  [RouteNames.MODAL.MODAL_MANDATORY]: { getComponent: () => ModalMandatory, options: { gestureEnabled: false } },
};
