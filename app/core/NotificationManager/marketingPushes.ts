import { isRecord } from '@nembra/primitives';

/** What the marketing service says of one of its pushes. */
export type BrazePush = { url?: string; is_braze_internal?: boolean; is_silent?: boolean; payload_type?: string };
export type BrazeSubscription = { remove(): void };
type Listener = (push: BrazePush) => void;

const listeners = new Set<Listener>();

/**
 * The pushes of the marketing service. They come through the product's own push service, which alone knows where the phone
 * is found, and name their sender.
 */
export const marketingPushes = {
  /** The phone tells of the push that has started the app like of any other, once somebody listens. */
  getInitialPushPayload: (callback: (push: BrazePush | null) => void): void => callback(null),
  addListener(_event: 'pushNotificationEvent', listener: Listener): BrazeSubscription {
    listeners.add(listener);
    return { remove: () => void listeners.delete(listener) };
  },
};

/** Takes the data of a push that was pressed. False when somebody else has sent it. */
export function hearMarketingPush(data: unknown): boolean {
  if (!isRecord(data) || data.sender !== 'marketing') return false;
  // A push carries texts only.
  const push = {
    payload_type: 'push_opened',
    is_braze_internal: data.is_braze_internal === 'true',
    is_silent: data.is_silent === 'true',
    ...(typeof data.url === 'string' && { url: data.url }),
  };
  for (const listener of listeners) listener(push);
  return true;
}
