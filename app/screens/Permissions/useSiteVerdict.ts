import { RecommendedAction } from '@nembra/phishing-controller';
import { EngineHolder } from '~/core/Engine/holder';
import { useAsyncResult } from '~/hooks/useAsyncResult';
import { withoutChannelPrefix } from '~/util/origins';

/** `unchecked`: the check failed, which does not mean that the site is safe. */
export type SiteVerdict = 'checking' | 'dangerous' | 'suspicious' | 'unchecked' | 'harmless';

/** The security check's result for a site, before it is connected. */
export function useSiteVerdict(origin: string): SiteVerdict {
  const url = withoutChannelPrefix(origin);
  const { pending, value } = useAsyncResult(() => judgeSite(url), [url]);
  return pending ? 'checking' : (value ?? 'unchecked');
}

async function judgeSite(url: string): Promise<SiteVerdict> {
  const { PhishingController } = EngineHolder.context;
  // While the service is silent, both take as long as they may. The user waits for them only once.
  const [{ recommendedAction, hasFailed }] = await Promise.all([
    PhishingController.scanUrl(url),
    PhishingController.maybeUpdateState(),
  ]);
  // The list takes precedence over a scan that finds nothing.
  if (recommendedAction === RecommendedAction.Block || PhishingController.testOrigin(url)) return 'dangerous';
  if (recommendedAction === RecommendedAction.Warn) return 'suspicious';
  return hasFailed ? 'unchecked' : 'harmless';
}
