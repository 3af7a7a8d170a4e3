import { executeDeeplinkIntent, type LinkHandler } from '~/core/DeeplinkManager';
import { strings } from '~/locales/i18n';
import { RouteNames } from '~/navigation/routes';
import { WhatsHappeningSource } from './events';

const LONGEST_ID = 200;

/** Handles `whats-happening?id=…`: opens the market news at the named item, if it still exists. */
export const whatsHappeningLink: LinkHandler = {
  destination: () => strings('deep_link_modal.opens.whats_happening'),
  async open({ params: { id } }) {
    const outdatedItemId = typeof id === 'string' && id.length <= LONGEST_ID ? id : undefined;
    const params = {
      source: WhatsHappeningSource.Deeplink,
      initialIndex: 0,
      ...(outdatedItemId && { outdatedItemId }),
    };
    const target = { type: 'main-stack', routeName: RouteNames.WHATS_HAPPENING_DETAIL, params } as const;
    return executeDeeplinkIntent({ target });
  },
};
