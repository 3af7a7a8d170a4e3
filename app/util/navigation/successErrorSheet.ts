import type { IconName } from '@nembra/design-system';
import type { ReactNode } from 'react';
import { RouteNames } from '~/navigation/routes';
import { createNavigationDetails, navigateWithDetails } from './navUtils';

export type SuccessErrorSheetParams = {
  type: 'success' | 'error';
  title: string;
  description?: ReactNode;
  descriptionAlign?: 'left' | 'center';
  icon?: IconName;
  /** An icon colour of the design system, or any other colour. */
  iconColor?: string;
  primaryButtonLabel?: string;
  /** This button always closes the sheet. */
  secondaryButtonLabel?: string;
  onPrimaryButtonPress?: () => void;
  onSecondaryButtonPress?: () => void;
  /** Called when the sheet is closed without one of its buttons. */
  onClose?: () => void;
  /** Closes the sheet before the button's action runs, so that the action can open another screen. */
  closeOnPrimaryButtonPress?: boolean;
  /** False if only the sheet's buttons may close it. */
  isInteractable?: boolean;
};

type Navigation = Parameters<typeof navigateWithDetails>[0];

const createNavDetails = createNavigationDetails(
  RouteNames.MODAL.ROOT_MODAL_FLOW,
  RouteNames.SHEET.SUCCESS_ERROR_SHEET,
);

/** Opens a sheet that reports a success or an error. */
export function navigateToSuccessErrorSheet(navigation: Navigation, params: SuccessErrorSheetParams): void {
  navigateWithDetails(navigation, createNavDetails({ ...params }));
}

/** Opens the sheet and resolves when the user has pressed a button or closed it. */
export function navigateToSuccessErrorSheetPromise(
  navigation: Navigation,
  params: SuccessErrorSheetParams,
): Promise<void> {
  return new Promise((resolve) => {
    const thenResolve = (action?: () => void) => () => {
      try {
        action?.();
      } finally {
        resolve();
      }
    };
    navigateToSuccessErrorSheet(navigation, {
      ...params,
      onPrimaryButtonPress: thenResolve(params.onPrimaryButtonPress),
      onSecondaryButtonPress: thenResolve(params.onSecondaryButtonPress),
      onClose: thenResolve(params.onClose),
    });
  });
}
