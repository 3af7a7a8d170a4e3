import type { Dispatch } from '@reduxjs/toolkit';
import { saveAttribution } from '~/actions/attribution';
import { AppStateEventProcessor } from '~/core/AppStateEventProcessor';
import { selectMarketingConsent } from '~/selectors/attribution';
import type { RootState } from '~/store/types';
import { AppLogger } from '~/util/logger';
import { extractURLParams } from './extractURLParams';
import { toUniversalLink } from './util/deeplinks';

const UTM_FIELDS = ['utm_source', 'utm_medium', 'utm_campaign', 'utm_term', 'utm_content'] as const;

/** Campaign values are short. Longer ones would be stored and sent with every setup event. */
const LONGEST_VALUE = 200;

type Payload = Parameters<typeof saveAttribution>[0];
export type Attribution = { attributionId?: string } & Record<(typeof UTM_FIELDS)[number], string>;

/** Returns the campaign of a link for analytics. Undefined without the user's consent. */
export function processAttribution({
  currentDeeplink,
  store,
}: {
  currentDeeplink: string | undefined;
  store: { getState(): RootState };
}): Attribution | undefined {
  if (!selectMarketingConsent(store.getState())) {
    AppLogger.log('processAttribution:: dataCollectionForMarketing is false, returning undefined');
    return undefined;
  }
  return currentDeeplink ? readCampaign(currentDeeplink) : undefined;
}

/** The attribution that is stored from the link that brought a new user. Undefined for a link without a campaign. */
export function getUtmAttributesFromDeeplinkUrl(url: string): Payload | undefined {
  const { attributionId: attribution_id, ...utm } = readCampaign(url) ?? {};
  const told = Object.entries({ ...utm, attribution_id }).flatMap(([field, value]) => {
    const text = value?.trim() ?? '';
    return text && text.length <= LONGEST_VALUE ? [[field, text]] : [];
  });
  return told.length > 0 ? Object.fromEntries(told) : undefined;
}

/** Returns whether there was anything to store. */
export function persistUtmAttributes(url: string, dispatch: Dispatch): boolean {
  const payload = getUtmAttributesFromDeeplinkUrl(url);
  if (payload) dispatch(saveAttribution(payload));
  return payload !== undefined;
}

export function persistAttributionFromPendingDeeplink(dispatch: Dispatch): boolean {
  const url = AppStateEventProcessor.pendingDeeplink ?? AppStateEventProcessor.currentDeeplink;
  return url !== undefined && persistUtmAttributes(url, dispatch);
}

function readCampaign(link: string): Attribution | undefined {
  const url = toUniversalLink(link);
  if (!url) return undefined;
  const { params } = extractURLParams(url);
  const { utm_source, utm_medium, utm_campaign, utm_term, utm_content } = params;
  const ids = [params.attributionId, params.attribution_id].map((id) => (typeof id === 'string' ? id.trim() : ''));
  return { attributionId: ids.find(Boolean), utm_source, utm_medium, utm_campaign, utm_term, utm_content };
}
