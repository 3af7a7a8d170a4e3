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
  /** A colour of either icon family, or any other. */
  iconColor?: string;
  primaryButtonLabel?: string;
  /** This button always closes the sheet. */
  secondaryButtonLabel?: string;
  onPrimaryButtonPress?: () => void;
  onSecondaryButtonPress?: () => void;
  /** The sheet was left without a press on one of its buttons. */
  onClose?: () => void;
  /** The sheet closes first, so the button's action may lead elsewhere. */
  closeOnPrimaryButtonPress?: boolean;
  /** False for a sheet that only its own buttons may close. */
  isInteractable?: boolean;
};

type Navigation = Parameters<typeof navigateWithDetails>[0];

const createNavDetails = createNavigationDetails(
  RouteNames.MODAL.ROOT_MODAL_FLOW,
  RouteNames.SHEET.SUCCESS_ERROR_SHEET,
);

/** Opens the sheet that tells how something has ended. */
export function navigateToSuccessErrorSheet(navigation: Navigation, params: SuccessErrorSheetParams): void {
  navigateWithDetails(navigation, createNavDetails({ ...params }));
}

/** The same, and waits until the user has pressed a button or left the sheet. */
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
