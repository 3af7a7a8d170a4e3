/*
 * Opens the loading sheet and closes it again. Both functions share `stopClosing`, which holds
 * what the last `closeSheet` call returned, so each new show or hide first calls off the close
 * before it.
 */
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { closeSheet } from '~/util/navigation/closeSheet';

const { SDK_LOADING } = RouteNames.SHEET;
const { RETURN_TO_DAPP_NOTIFICATION } = RouteNames.SDK;

let stopClosing: () => void = () => undefined;

export function showWCLoadingState({ navigation }: { navigation: NavigationReference | undefined }): void {
  // Comes before the early return, so that an earlier close is called off even when the sheet is
  // already in front.
  stopClosing();
  if (navigation?.getCurrentRoute()?.name === SDK_LOADING) return;
  navigation?.navigate(RouteNames.MODAL.ROOT_MODAL_FLOW, { screen: SDK_LOADING });
}

/** Closes the loading sheet, or the sheet that returns to the dapp, but no other sheet above them. */
export function hideWCLoadingState({ navigation }: { navigation: NavigationReference | undefined }): void {
  if (!navigation) return;
  stopClosing();
  const isReturning = navigation.getCurrentRoute()?.name === RETURN_TO_DAPP_NOTIFICATION;
  stopClosing = closeSheet(isReturning ? RETURN_TO_DAPP_NOTIFICATION : SDK_LOADING);
}
