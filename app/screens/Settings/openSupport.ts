import { navigateToSupportConsent } from '~/components/UI/Consent';
import { HelpLinks } from '~/constants/urls';
import { NavigationHolder } from '~/navigation/NavigationHolder';
import { createWebviewNavDetails } from '~/screens/WebPage';

/** Asks which data support may get, then opens its page. */
export function openSupport(): void {
  const { navigation } = NavigationHolder;
  const show = (url: string) => navigation?.navigate(...createWebviewNavDetails({ url }));
  if (navigation) navigateToSupportConsent(navigation, show, HelpLinks.SUPPORT);
}
