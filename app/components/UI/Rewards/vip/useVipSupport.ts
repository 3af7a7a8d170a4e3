import { useNavigation } from '@react-navigation/native';
import { useSupportConsent } from '~/components/UI/Consent';
import { HelpLinks } from '~/constants/urls';
import { KestlyticsEvents } from '~/core/Analytics';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { createWebviewNavDetails } from '~/screens/WebPage';
import { AnalyticsEventBuilder, analytics } from '~/util/analytics';

/** Returns the address of the support page, with the id of a VIP or of a member whom a VIP has referred. */
export function buildVipPrioritySupportUrl(supportId: string, baseUrl: string): string {
  const url = new URL(baseUrl);
  url.searchParams.set('vip_id', supportId);
  return url.href;
}

/** Opens the support page, after the user has decided which data to send. Without the id, a press does nothing. */
export function useVipSupport(supportId: string | undefined): () => void {
  const { navigate } = useNavigation<NavigationReference>();
  const { openSupportWithConsent } = useSupportConsent();
  return () => {
    if (!supportId) return;
    const open = (url: string) => {
      navigate(...createWebviewNavDetails({ url, title: strings('app_settings.contact_support') }));
      analytics.trackEvent(AnalyticsEventBuilder.createEventBuilder(KestlyticsEvents.NAVIGATION_TAPS_GET_HELP).build());
    };
    openSupportWithConsent(open, buildVipPrioritySupportUrl(supportId, HelpLinks.SUPPORT));
  };
}
