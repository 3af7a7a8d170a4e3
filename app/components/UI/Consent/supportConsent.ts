import { withTimeLimit } from '@nembra/controller-host';
import { useNavigation } from '@react-navigation/native';
import { useMemo } from 'react';
import { SECOND } from '~/constants/time';
import { EngineHolder } from '~/core/Engine/holder';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { appInfo } from '~/platform/app-info';

const { MODAL, SHEET } = RouteNames;

type Navigate = Pick<NavigationReference, 'navigate'>;
export type SupportConsentParams = {
  /** Opens the support page. */
  open(url: string): void;
  url: string;
  /** Runs when the user closes the question. */
  onCancel?(): void;
};

/** Asks whether details may be sent to the support page, and opens the page either way. */
export function navigateToSupportConsent(
  { navigate }: Navigate,
  open: SupportConsentParams['open'],
  url: string,
  onCancel?: () => void,
): void {
  navigate(MODAL.ROOT_MODAL_FLOW, { screen: SHEET.SUPPORT_CONSENT, params: { open, url, onCancel } });
}

export function useSupportConsent() {
  const navigation = useNavigation<NavigationReference>();
  return useMemo(
    () => ({
      openSupportWithConsent: (open: SupportConsentParams['open'], url: string, onCancel?: () => void) =>
        navigateToSupportConsent(navigation, open, url, onCancel),
    }),
    [navigation],
  );
}

/** The URL with the app's version and the user's profile id. Without a profile, none is created for this. */
export async function addSupportDetails(url: string): Promise<string> {
  const { AuthenticationController } = EngineHolder.context;
  const profile = AuthenticationController.isSignedIn()
    ? await withTimeLimit(AuthenticationController.getSessionProfile(), 2 * SECOND, () => undefined).catch(
        () => undefined,
      )
    : undefined;
  const detailed = new URL(url);
  detailed.searchParams.set('version', appInfo.version);
  if (profile) detailed.searchParams.set('profile_id', profile.profileId);
  return detailed.href;
}
