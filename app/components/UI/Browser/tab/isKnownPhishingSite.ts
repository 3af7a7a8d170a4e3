import { EngineHolder } from '~/core/Engine/holder';
import { ReduxService } from '~/core/redux/ReduxService';
import { getOrigin } from '~/util/browser';

/** Whether to warn the user of a site before it loads. */
export function isKnownPhishingSite(url: string): boolean {
  const origin = getOrigin(url);
  if (!origin || ReduxService.store.getState().browser.whitelist.includes(origin)) return false;
  return EngineHolder.context.PhishingController.testOrigin(origin);
}
