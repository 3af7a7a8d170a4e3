import { expect, it } from 'vitest';
import { NavigationHolder } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { expectRoute, getRouteName } from '~/test/currentRoute';
import { press } from '~/test/gestures';
import { renderFeature } from '~/test/renderFeature';
import { Empty } from '~/test/renderScreen';
import { REWARDS_SHEETS } from '../routes';
import { REWARDS_VIEW_SELECTORS as ids } from '../testIds';

const { BRIDGE, MODAL } = RouteNames;

it('leaves a screen open that its button opens', async () => {
  await renderFeature({ screens: { [BRIDGE.ROOT]: { getComponent: () => Empty } }, sheets: REWARDS_SHEETS });
  NavigationHolder.navigation?.navigate(MODAL.ROOT_MODAL_FLOW, {
    screen: MODAL.REWARDS_BOTTOM_SHEET_MODAL,
    params: {
      title: 'Too late to win',
      description: '',
      confirmAction: {
        label: 'Swap anyway',
        onPress: () => NavigationHolder.navigation?.navigate(BRIDGE.ROOT as never),
      },
    },
  });
  await press(ids.SHEET_CONFIRM);
  await expectRoute(BRIDGE.ROOT);
  // The sheet has closed by then.
  await new Promise((resolve) => setTimeout(resolve, 1_000));
  expect(getRouteName()).toBe(BRIDGE.ROOT);
});
