/*
 * Shows platform notifications, whose texts arrive ready in a template. There is no
 * createModalDetails, so hasNotificationModal is false for this kind and a press can only open the
 * link.
 */
import { TRIGGER_TYPES } from '@nembra/notification-services-controller';
import { canOpenNotificationLink } from '../links';
import { isOfTypeNodeGuard } from './guards';
import type { NotificationState } from './types';

export const platformState: NotificationState<typeof TRIGGER_TYPES.PLATFORM> = {
  guardFn: isOfTypeNodeGuard([TRIGGER_TYPES.PLATFORM]),
  createMenuItem: ({ createdAt, template: { title, body, image_url: url, cta } }) => ({
    title,
    description: { start: body },
    image: { url },
    createdAt,
    // Leave the button out when its link cannot be opened.
    cta: cta && canOpenNotificationLink(cta.link) ? cta : undefined,
  }),
};
