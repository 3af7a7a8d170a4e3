import type { IconName } from '@nembra/design-system';
import { ActionButtonType, ActionPosition } from '~/core/Analytics';
import { HomepageActionButtonsGridTestIds as ids } from '../testIds';

export const ROW1_BUTTON_IDS = ['buy', 'sell', 'send', 'receive'] as const;
export const ROW2_BUTTON_IDS = ['swap', 'perps', 'predict', 'traders'] as const;
export const HOMEPAGE_ACTION_BUTTON_IDS = [...ROW1_BUTTON_IDS, ...ROW2_BUTTON_IDS] as const;
export type HomepageActionButtonId = (typeof HOMEPAGE_ACTION_BUTTON_IDS)[number];

export const ACTION_POSITION_BY_INDEX: readonly ActionPosition[] = [
  ActionPosition.FIRST_POSITION,
  ActionPosition.SECOND_POSITION,
  ActionPosition.THIRD_POSITION,
  ActionPosition.FOURTH_POSITION,
  ActionPosition.FIFTH_POSITION,
  ActionPosition.SIXTH_POSITION,
  ActionPosition.SEVENTH_POSITION,
  ActionPosition.EIGHTH_POSITION,
];

export const BUTTONS: Record<HomepageActionButtonId, { iconName: IconName; actionName: string; testID: string }> = {
  buy: { iconName: 'Add', actionName: ActionButtonType.BUY, testID: ids.BUY_BUTTON },
  sell: { iconName: 'Banknote', actionName: ActionButtonType.SELL, testID: ids.SELL_BUTTON },
  send: { iconName: 'Arrow2UpRight', actionName: ActionButtonType.SEND, testID: ids.SEND_BUTTON },
  receive: { iconName: 'Received', actionName: ActionButtonType.RECEIVE, testID: ids.RECEIVE_BUTTON },
  swap: { iconName: 'Trade', actionName: ActionButtonType.SWAP, testID: ids.SWAP_BUTTON },
  perps: { iconName: 'Infinity', actionName: ActionButtonType.PERPS, testID: ids.PERPS_BUTTON },
  predict: { iconName: 'Predictions', actionName: ActionButtonType.PREDICT, testID: ids.PREDICT_BUTTON },
  traders: { iconName: 'People', actionName: ActionButtonType.TRADERS, testID: ids.TRADERS_BUTTON },
};

/** The rows of buttons, from top to bottom. */
export function getOrderedButtonRows(rowOrder?: string): (readonly HomepageActionButtonId[])[] {
  return rowOrder === 'row1Top' ? [ROW1_BUTTON_IDS, ROW2_BUTTON_IDS] : [ROW2_BUTTON_IDS, ROW1_BUTTON_IDS];
}
