/*
 * Shows product announcements as a row and as a page. Both read the same data, but the row takes
 * the short description and the page the long one, with an optional image and links.
 */
import { TRIGGER_TYPES } from '@nembra/notification-services-controller';
import { ModalFieldType, ModalFooterType, ModalHeaderType } from '~/constants/notifications';
import { getNotificationBadge } from '~/util/notifications';
import { isOfTypeNodeGuard } from './guards';
import type { NotificationState } from './types';

/** Requests a progressive JPEG from the content service, as wide as a phone can show. */
const AS_JPEG = '?fm=jpg&fl=progressive&w=1000&q=80';

export const announcementState: NotificationState<typeof TRIGGER_TYPES.FEATURES_ANNOUNCEMENT> = {
  guardFn: isOfTypeNodeGuard([TRIGGER_TYPES.FEATURES_ANNOUNCEMENT]),
  createMenuItem: ({ type, createdAt, data }) => ({
    title: data.title,
    description: { start: data.shortDescription },
    image: {},
    badgeIcon: getNotificationBadge(type),
    createdAt,
  }),
  // The image address comes without a scheme, so "https:" goes in front and the JPEG query behind.
  // Without an image there is no header. The footer gets the whole notification along with its two
  // links, either of which may be undefined.
  createModalDetails: (notification) => {
    const { title, longDescription, image, mobileLink, externalLink } = notification.data;
    return {
      title,
      createdAt: notification.createdAt,
      header: image && { type: ModalHeaderType.ANNOUNCEMENT_IMAGE, imageUrl: `https:${image.url}${AS_JPEG}` },
      fields: [{ type: ModalFieldType.ANNOUNCEMENT_DESCRIPTION, description: longDescription }],
      footer: { type: ModalFooterType.ANNOUNCEMENT_CTA, mobileLink, externalLink, notification },
    };
  },
};
