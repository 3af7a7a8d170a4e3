import { RouteNames } from '~/navigation/routes';
import type { ScreenEntry, ScreenTable } from '~/util/navigation/createStack';
import { confirmationScreenOptions } from '~/util/navigation/nativeStackOptions';
import { Confirm } from './Confirm';

const screen: ScreenEntry = { getComponent: () => Confirm, options: confirmationScreenOptions };

/** These screens belong to the root navigator, because a request may arrive on any screen. */
export const CONFIRMATION_SCREENS: ScreenTable = {
  [RouteNames.CONFIRMATION_REQUEST_MODAL]: {
    ...screen,
    options: { ...screen.options, animation: 'slide_from_bottom' },
  },
  [RouteNames.FULL_SCREEN_CONFIRMATIONS.REDESIGNED_CONFIRMATIONS]: screen,
  [RouteNames.FULL_SCREEN_CONFIRMATIONS.NO_HEADER]: screen,
};
