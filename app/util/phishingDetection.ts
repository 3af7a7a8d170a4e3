import { RecommendedAction } from '@nembra/phishing-controller';
import { EngineHolder } from '~/core/Engine/holder';
import { isVornDistribution } from './vorn/distribution';

const HARMLESS_ACTIONS: readonly RecommendedAction[] = [
  RecommendedAction.None,
  RecommendedAction.Warn,
  RecommendedAction.Verified,
];

/** Whether a page is dangerous. A build with the VORN features has no page scanned for this. */
export async function getPhishingTestResultAsync(url: string) {
  const result =
    !isVornDistribution() &&
    !HARMLESS_ACTIONS.includes((await EngineHolder.context.PhishingController.scanUrl(url)).recommendedAction);
  return { result, name: 'Product safety dapp scanning', type: 'DAPP_SCANNING' } as const;
}
