import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';

const { SDK_LOADING } = RouteNames.SHEET;
const { RETURN_TO_DAPP_NOTIFICATION } = RouteNames.SDK;

export function showWCLoadingState({ navigation }: { navigation: NavigationReference | undefined }): void {
  if (navigation?.getCurrentRoute()?.name === SDK_LOADING) return;
  navigation?.navigate(RouteNames.MODAL.ROOT_MODAL_FLOW, { screen: SDK_LOADING });
}

/** Closes the sheet that waits, or the one that sends back to the dapp, and nothing that lies over them. */
export function hideWCLoadingState({ navigation }: { navigation: NavigationReference | undefined }): void {
  const current = navigation?.getCurrentRoute()?.name;
  if ((current === SDK_LOADING || current === RETURN_TO_DAPP_NOTIFICATION) && navigation?.canGoBack()) {
    navigation.goBack();
  }
}
