import { BannerAlert } from '@nembra/design-system';
import { strings } from '~/locales/i18n';
import type { SiteVerdict } from './useSiteVerdict';

const TEXTS = {
  dangerous: 'permissions.site_dangerous',
  suspicious: 'permissions.site_suspicious',
  unchecked: 'permissions.site_unchecked',
} as const satisfies Partial<Record<SiteVerdict, string>>;

/** What is to be said of a site besides what it asks for; mostly nothing. */
export function SiteVerdictBanner({ verdict }: { verdict: SiteVerdict }) {
  if (verdict === 'checking' || verdict === 'harmless') return null;
  return (
    <BannerAlert severity={verdict === 'dangerous' ? 'danger' : 'warning'} description={strings(TEXTS[verdict])} />
  );
}
