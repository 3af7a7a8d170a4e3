/*
 * Picks the icon for a notification by its trigger type, from a fixed table with a fallback.
 */
import type { IconName } from '@nembra/design-system';
import { TRIGGER_TYPES, type TriggerType } from '@nembra/notification-services-controller';

/**
 * Keys must be trigger types and values icon names, but each row is optional: a new trigger type
 * compiles without one and gets the fallback icon below. Stakes, unstakes and withdrawals share
 * one icon.
 */
const BADGES: { [Type in TriggerType]?: IconName } = {
  [TRIGGER_TYPES.ERC20_SENT]: 'Arrow2UpRight',
  [TRIGGER_TYPES.ERC721_SENT]: 'Arrow2UpRight',
  [TRIGGER_TYPES.ERC1155_SENT]: 'Arrow2UpRight',
  [TRIGGER_TYPES.ETH_SENT]: 'Arrow2UpRight',
  [TRIGGER_TYPES.ERC20_RECEIVED]: 'Received',
  [TRIGGER_TYPES.ERC721_RECEIVED]: 'Received',
  [TRIGGER_TYPES.ERC1155_RECEIVED]: 'Received',
  [TRIGGER_TYPES.ETH_RECEIVED]: 'Received',
  [TRIGGER_TYPES.NEMBRA_SWAP_COMPLETED]: 'SwapHorizontal',
  [TRIGGER_TYPES.ROCKETPOOL_STAKE_COMPLETED]: 'Plant',
  [TRIGGER_TYPES.ROCKETPOOL_UNSTAKE_COMPLETED]: 'Plant',
  [TRIGGER_TYPES.LIDO_STAKE_COMPLETED]: 'Plant',
  [TRIGGER_TYPES.LIDO_STAKE_READY_TO_BE_WITHDRAWN]: 'Plant',
  [TRIGGER_TYPES.LIDO_WITHDRAWAL_REQUESTED]: 'Plant',
  [TRIGGER_TYPES.LIDO_WITHDRAWAL_COMPLETED]: 'Plant',
};

export const getNotificationBadge = (type: TriggerType): IconName => BADGES[type] ?? 'Sparkle';
