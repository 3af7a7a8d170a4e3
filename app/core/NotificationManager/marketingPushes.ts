import { isRecord } from '@nembra/primitives';

/** The marketing service's data in one of its pushes. */
export type BrazePush = { url?: string; is_braze_internal?: boolean; is_silent?: boolean; payload_type?: string };
export type BrazeSubscription = { remove(): void };
type Listener = (push: BrazePush) => void;

const listeners = new Set<Listener>();

/**
 * The pushes of the marketing service. They are delivered by the product's own push service, since only that knows the
 * phone's token, and they name their sender.
 */
export const marketingPushes = {
  /** The phone reports the push that started the app like any other, as soon as there is a listener. */
  getInitialPushPayload: (callback: (push: BrazePush | null) => void): void => callback(null),
  addListener(_event: 'pushNotificationEvent', listener: Listener): BrazeSubscription {
    listeners.add(listener);
    return { remove: () => void listeners.delete(listener) };
  },
};

/** Handles the data of a pressed push. Returns false if it is not from the marketing service. */
export function hearMarketingPush(data: unknown): boolean {
  if (!isRecord(data) || data.sender !== 'marketing') return false;
  // The data of a push can only be texts.
  const push = {
    payload_type: 'push_opened',
    is_braze_internal: data.is_braze_internal === 'true',
    is_silent: data.is_silent === 'true',
    ...(typeof data.url === 'string' && { url: data.url }),
  };
  for (const listener of listeners) listener(push);
  return true;
}
