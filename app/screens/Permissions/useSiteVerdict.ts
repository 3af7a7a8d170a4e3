import { RecommendedAction } from '@nembra/phishing-controller';
import { EngineHolder } from '~/core/Engine/holder';
import { useAsyncResult } from '~/hooks/useAsyncResult';

/** `unchecked`: the check was tried and gave no answer, which is no clean bill. */
export type SiteVerdict = 'checking' | 'dangerous' | 'suspicious' | 'unchecked' | 'harmless';

/** What is known of a site before it is connected. */
export function useSiteVerdict(url: string): SiteVerdict {
  const { pending, value } = useAsyncResult(() => judgeSite(url), [url]);
  return pending ? 'checking' : (value ?? 'unchecked');
}

async function judgeSite(url: string): Promise<SiteVerdict> {
  const { PhishingController } = EngineHolder.context;
  const [{ recommendedAction, hasFailed }] = await Promise.all([
    PhishingController.scanUrl(url),
    PhishingController.maybeUpdateState(),
  ]);
  if (PhishingController.testOrigin(url) || recommendedAction === RecommendedAction.Block) return 'dangerous';
  if (recommendedAction === RecommendedAction.Warn) return 'suspicious';
  return hasFailed ? 'unchecked' : 'harmless';
}
