import { RecommendedAction } from '@nembra/phishing-controller';
import { EngineHolder } from '~/core/Engine/holder';
import { useAsyncResult } from '~/hooks/useAsyncResult';
import { withoutChannelPrefix } from '~/util/origins';

/** `unchecked`: the check was tried and gave no answer, which is no clean bill. */
export type SiteVerdict = 'checking' | 'dangerous' | 'suspicious' | 'unchecked' | 'harmless';

/** What is known of a site before it is connected. */
export function useSiteVerdict(origin: string): SiteVerdict {
  const url = withoutChannelPrefix(origin);
  const { pending, value } = useAsyncResult(() => judgeSite(url), [url]);
  return pending ? 'checking' : (value ?? 'unchecked');
}

async function judgeSite(url: string): Promise<SiteVerdict> {
  const { PhishingController } = EngineHolder.context;
  // What the list says is known at once, and outweighs a scan that finds nothing.
  await PhishingController.maybeUpdateState();
  const { recommendedAction, hasFailed } = await PhishingController.scanUrl(url);
  if (recommendedAction === RecommendedAction.Block) return 'dangerous';
  if (recommendedAction === RecommendedAction.Warn) return 'suspicious';
  return hasFailed ? 'unchecked' : 'harmless';
}
