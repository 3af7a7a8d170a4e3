import { AppLogger } from '~/util/logger';
import { type BrazePush, type BrazeSubscription, marketingPushes } from './marketingPushes';

const NOT_OPENED = { opened: false, deeplink: null };
const isHidden = (push: BrazePush) => Boolean(push.is_braze_internal || push.is_silent);
/** The query is removed before logging, because it may carry a key. */
const withoutQuery = (link: string) => link.split(/[?#]/)[0];
const readLink = ({ url }: BrazePush) => (typeof url === 'string' && url ? url : null);

/** Whether a marketing push has opened the app, and where it leads. Never fails. */
export async function getBrazeInitialPush(): Promise<{ opened: boolean; deeplink: string | null }> {
  try {
    const push = await new Promise<BrazePush | null>((resolve) => marketingPushes.getInitialPushPayload(resolve));
    if (!push || isHidden(push)) return NOT_OPENED;
    const deeplink = readLink(push);
    if (deeplink) AppLogger.log('[Braze] Initial push deep link:', withoutQuery(deeplink));
    return { opened: true, deeplink };
  } catch (error) {
    AppLogger.error(error, '[Braze] Failed to get initial push payload');
    return NOT_OPENED;
  }
}

/** Calls `onDeeplink` for each marketing push that is pressed while the app runs. Returns null if that fails. */
export function subscribeToBrazePushOpens(onDeeplink: (deeplink: string | null) => void): BrazeSubscription | null {
  try {
    return marketingPushes.addListener('pushNotificationEvent', (push) => {
      if (push.payload_type !== 'push_opened' || isHidden(push)) return;
      const deeplink = readLink(push);
      if (deeplink) AppLogger.log('[Braze] Push notification deep link:', withoutQuery(deeplink));
      onDeeplink(deeplink);
    });
  } catch (error) {
    AppLogger.error(error, '[Braze] Failed to subscribe to push deep links');
    return null;
  }
}
