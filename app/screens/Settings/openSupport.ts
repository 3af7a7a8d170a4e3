import { navigateToSupportConsent } from '~/components/UI/Consent';
import { HelpLinks } from '~/constants/urls';
import { NavigationHolder } from '~/navigation/NavigationHolder';
import { createWebviewNavDetails } from '~/screens/WebPage';

/** Opens the support's page after the question what it may know. */
export function openSupport(): void {
  const { navigation } = NavigationHolder;
  const show = (url: string) => navigation?.navigate(...createWebviewNavDetails({ url }));
  if (navigation) navigateToSupportConsent(navigation, show, HelpLinks.SUPPORT);
}
