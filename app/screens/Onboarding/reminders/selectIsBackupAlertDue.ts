import { RouteNames } from '~/navigation/routes';
import { selectHasFunds } from '~/selectors/funds';
import { selectCurrentRoute } from '~/selectors/navigation';
import type { RootState } from '~/store/types';

const ROUTES_WITHOUT_ALERT = new Set<string | undefined>([
  'SetPasswordFlow',
  'ChoosePassword',
  'AccountBackupStep1',
  'AccountBackupStep1B',
  'ManualBackupStep1',
  'ManualBackupStep2',
  RouteNames.WEBVIEW.MAIN,
  RouteNames.WEBVIEW.SIMPLE,
  RouteNames.LOCK_SCREEN,
]);

/** An empty wallet is not reminded. */
export function selectIsBackupAlertDue(state: RootState): boolean {
  const { passwordSet, seedphraseBackedUp, protectWalletModalVisible } = state.user;
  if (protectWalletModalVisible || (passwordSet && seedphraseBackedUp)) return false;
  if (ROUTES_WITHOUT_ALERT.has(selectCurrentRoute(state))) return false;
  return !passwordSet || selectHasFunds(state);
}
