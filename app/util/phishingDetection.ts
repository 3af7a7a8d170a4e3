import { RecommendedAction } from '@nembra/phishing-controller';
import { EngineHolder } from '~/core/Engine/holder';
import { isVornDistribution } from './vorn/distribution';

const HARMLESS_ACTIONS: readonly RecommendedAction[] = [
  RecommendedAction.None,
  RecommendedAction.Warn,
  RecommendedAction.Verified,
];

/** Whether a page is dangerous. Builds with the VORN features do not scan pages. */
export async function getPhishingTestResultAsync(url: string) {
  const result =
    !isVornDistribution() &&
    !HARMLESS_ACTIONS.includes((await EngineHolder.context.PhishingController.scanUrl(url)).recommendedAction);
  return { result, name: 'Product safety dapp scanning', type: 'DAPP_SCANNING' } as const;
}
