/*
 * Chooses the address labels of a transfer by its direction, so that the user's own side is marked
 * as "you": the sender when sent, the recipient otherwise.
 */
import { TRIGGER_TYPES, type TriggerType } from '@nembra/notification-services-controller';
import { strings } from '~/locales/i18n';

const { ETH_SENT, ERC20_SENT, ERC721_SENT, ERC1155_SENT } = TRIGGER_TYPES;
/**
 * Kinds outside this list count as not sent, so a new outgoing transfer kind must be added here.
 */
const SENT: readonly TriggerType[] = [ETH_SENT, ERC20_SENT, ERC721_SENT, ERC1155_SENT];

/** Whether the user's account has sent something. */
export const isSent = ({ type }: { type: TriggerType }): boolean => SENT.includes(type);

export const label_address_from = (notification: { type: TriggerType }): string =>
  strings(
    isSent(notification) ? 'notifications.modal.label_address_from_you' : 'notifications.modal.label_address_from',
  );

export const label_address_to = (notification: { type: TriggerType }): string =>
  strings(isSent(notification) ? 'notifications.modal.label_address_to' : 'notifications.modal.label_address_to_you');
