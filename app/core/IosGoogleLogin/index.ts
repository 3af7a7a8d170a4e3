import { ReduxService } from '~/core/redux/ReduxService';
import { NavigationHolder } from '~/navigation/NavigationHolder';
import { appInfo } from '~/platform/app-info';
import { selectGoogleLoginIosUnsupportedBlockingEnabled } from '~/selectors/featureFlagController/socialLogin';
import { selectSeedlessOnboardingAuthConnection } from '~/selectors/seedlessOnboardingController';

/** The first iOS version on which the Google login works. The texts name it too. */
const FIRST_VERSION = [17, 4] as const;

/** Always false on Android. */
function isOldIos(): boolean {
  const [major = 0, minor = 0] = appInfo.osVersion.split('.').map(Number);
  const [firstMajor, firstMinor] = FIRST_VERSION;
  return appInfo.osName === 'iOS' && (major < firstMajor || (major === firstMajor && minor < firstMinor));
}

const isBlocked = () => selectGoogleLoginIosUnsupportedBlockingEnabled(ReduxService.store.getState());

/**
 * Call this before a Google login. Resolves with false if this phone cannot make one; the user has then been told why.
 */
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

/** Called after an unlock: warns users whose wallet is behind Google that this phone could not restore it. */
export async function remindOfIosVersion(): Promise<void> {
  const { navigation } = NavigationHolder;
  const provider = selectSeedlessOnboardingAuthConnection(ReduxService.store.getState());
  if (!isOldIos() || provider !== 'google' || !navigation) return;
  const sheets = await import('./sheets');
  if (isBlocked()) await sheets.presentIosGoogleLoginVersionErrorSheetReminder(navigation);
  else await sheets.presentIosGoogleLoginVersionWarningSheetReminder(navigation);
}
