import { BannerAlert } from '@nembra/design-system';
import { strings } from '~/locales/i18n';
import type { SiteVerdict } from './useSiteVerdict';

const TEXTS = {
  dangerous: 'permissions.site_dangerous',
  suspicious: 'permissions.site_suspicious',
  unchecked: 'permissions.site_unchecked',
} as const satisfies Partial<Record<SiteVerdict, string>>;

/** Shows the result of a site's security check, if there is anything to report. */
export function SiteVerdictBanner({ verdict }: { verdict: SiteVerdict }) {
  if (verdict === 'checking' || verdict === 'harmless') return null;
  return (
    <BannerAlert severity={verdict === 'dangerous' ? 'danger' : 'warning'} description={strings(TEXTS[verdict])} />
  );
}
