/*
 * Shows messages from Moxels as a row and as a page. In both, the origin of the notification
 * serves as the Moxel's id, from which its name and picture are found.
 */
import { TRIGGER_TYPES } from '@nembra/notification-services-controller';
import { ModalFieldType } from '~/constants/notifications';
import { getMoxelName } from '~/core/Moxels';
import { ReduxService } from '~/core/redux/ReduxService';
import { selectMoxel } from '~/selectors/moxels';
import { getNotificationBadge } from '~/util/notifications';
import { isOfTypeNodeGuard } from './guards';
import type { NotificationState } from './types';

/**
 * Reads the store at the moment of the call, outside React. A later change of the name shows only
 * when the row or page is built again.
 */
const nameOf = (moxelId: string) => getMoxelName(moxelId, selectMoxel(ReduxService.store.getState(), moxelId));

export const moxelState: NotificationState<typeof TRIGGER_TYPES.MOXEL> = {
  guardFn: isOfTypeNodeGuard([TRIGGER_TYPES.MOXEL]),
  createMenuItem: ({ type, createdAt, data: { origin, message } }) => ({
    title: nameOf(origin),
    description: { start: message },
    image: { moxelId: origin },
    badgeIcon: getNotificationBadge(type),
    createdAt,
  }),
  // The detailed view is optional. Without it the heading and interface id are undefined, and the
  // message is still passed on.
  createModalDetails: ({ createdAt, data: { origin, message, detailedView } }) => ({
    // The Moxel's own heading stays in its frame: here it would look like the wallet's text.
    title: nameOf(origin),
    createdAt,
    fields: [
      {
        type: ModalFieldType.MOXEL_INTERFACE,
        moxelId: origin,
        heading: detailedView?.title,
        message,
        interfaceId: detailedView?.interfaceId,
      },
    ],
  }),
};
