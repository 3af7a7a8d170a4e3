/*
 * Checks the navigation helpers in two ways. Plain functions get stub navigation objects, whose
 * recorded calls show what would be opened or closed. The hooks need a real route, so a small
 * component prints their results as JSON and the test looks for that text.
 */
import { Text } from 'react-native';
import { expect, it, vi } from 'vitest';
import { RouteNames } from '~/navigation/routes';
import { renderScreen } from '~/test/renderScreen';
import {
  createNavigationDetails,
  getAllRouteValues,
  goBackIfFocused,
  navigateWithDetails,
  useIsOnBridgeRoute,
  useParams,
} from './navUtils';

const { MODAL, SHEET, ACTIVITY_DETAILS } = RouteNames;

it('builds the arguments that open a screen, also one inside a stack', () => {
  const openDetails = createNavigationDetails(ACTIVITY_DETAILS);
  const openFilter = createNavigationDetails(MODAL.ROOT_MODAL_FLOW, SHEET.DATA_COLLECTION);
  expect(openDetails()).toEqual([ACTIVITY_DETAILS, undefined]);
  // The parameters go one level deeper here, because the outer object must name the screen inside
  // the stack.
  expect(openFilter()).toEqual([MODAL.ROOT_MODAL_FLOW, { screen: SHEET.DATA_COLLECTION, params: undefined }]);
  expect(openFilter({ a: 1 })[1]).toEqual({ screen: SHEET.DATA_COLLECTION, params: { a: 1 } });

  const navigate = vi.fn();
  navigateWithDetails({ navigate }, openFilter());
  navigateWithDetails({ navigate }, openFilter(), { pop: true });
  // Cutting off the name and parameters leaves the options: without any, `navigate` must get two
  // arguments, not a third that is undefined.
  expect(navigate.mock.calls.map((args) => args.slice(2))).toEqual([[], [{ pop: true }]]);
});

it('collects all route names of a group, outer ones first', () => {
  // The number is skipped, as only strings and nested objects count.
  expect(getAllRouteValues({ a: 'A', inner: { b: 'B', more: { c: 'C' } }, n: 1 })).toEqual(['A', 'B', 'C']);
  expect(getAllRouteValues(RouteNames.BRIDGE)).toContain(RouteNames.BRIDGE.MODALS.POST_TRADE_MODAL);
});

it('closes only a screen that is on top', () => {
  const goBack = vi.fn();
  goBackIfFocused({ isFocused: () => false, goBack });
  expect(goBack).not.toHaveBeenCalled();
  goBackIfFocused({ isFocused: () => true, goBack });
  expect(goBack).toHaveBeenCalledOnce();
});

/**
 * Kept outside the component, so that `useParams` sees the same object at each render and can
 * reuse its result.
 */
const defaults = { chainId: '0x1', txIdentifier: 'none' };

function Details() {
  return <Text>{JSON.stringify([useParams<typeof defaults>(defaults), useIsOnBridgeRoute()])}</Text>;
}

it("merges a route's parameters over the defaults, and does not start on a bridge route", async () => {
  const params = { chainId: '0x2', txIdentifier: '7' };
  const screen = await renderScreen(Details, { name: ACTIVITY_DETAILS, params });
  await expect.element(screen.getByText(JSON.stringify([params, false]))).toBeVisible();
});
