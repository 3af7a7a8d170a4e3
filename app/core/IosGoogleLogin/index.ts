import { ReduxService } from '~/core/redux/ReduxService';
import { NavigationHolder } from '~/navigation/NavigationHolder';
import { appInfo } from '~/platform/app-info';
import { selectGoogleLoginIosUnsupportedBlockingEnabled } from '~/selectors/featureFlagController/socialLogin';
import { selectSeedlessOnboardingAuthConnection } from '~/selectors/seedlessOnboardingController';

/** The first version on which the login with Google works. The texts name it too. */
const FIRST_VERSION = [17, 4] as const;

/** False on Android, always. */
function isOldIos(): boolean {
  const [major = 0, minor = 0] = appInfo.osVersion.split('.').map(Number);
  const [firstMajor, firstMinor] = FIRST_VERSION;
  return appInfo.osName === 'iOS' && (major < firstMajor || (major === firstMajor && minor < firstMinor));
}

const isBlocked = () => selectGoogleLoginIosUnsupportedBlockingEnabled(ReduxService.store.getState());

/** Before a login with Google. False when this phone cannot make one; the user has been told why. */
export async function mayLogInWithGoogle({ isRehydration }: { isRehydration: boolean }): Promise<boolean> {
  const { navigation } = NavigationHolder;
  if (!isOldIos() || !navigation) return true;
  const sheets = await import('./sheets');
  if (!isBlocked()) {
    await sheets.presentIosGoogleLoginVersionWarningSheet(navigation);
    return true;
  }
  await (isRehydration
    ? sheets.presentIosGoogleLoginUnsupportedBlockingSheetRehydration(navigation)
    : sheets.presentIosGoogleLoginUnsupportedBlockingSheet(navigation));
  return false;
}

/** After an unlock: reminds whoever has a wallet behind Google that this phone will not get it back. */
export async function remindOfIosVersion(): Promise<void> {
  const { navigation } = NavigationHolder;
  const provider = selectSeedlessOnboardingAuthConnection(ReduxService.store.getState());
  if (!isOldIos() || provider !== 'google' || !navigation) return;
  const sheets = await import('./sheets');
  if (isBlocked()) await sheets.presentIosGoogleLoginVersionErrorSheetReminder(navigation);
  else await sheets.presentIosGoogleLoginVersionWarningSheetReminder(navigation);
}
