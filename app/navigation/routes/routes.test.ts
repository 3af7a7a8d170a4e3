import { expect, it } from 'vitest';
import { LITERAL_ROUTE_NAMES, RouteNames } from './index';

const collect = (group: object): string[] =>
  Object.values(group).flatMap((entry) => (typeof entry === 'string' ? [entry] : collect(entry)));

it('gives every route a unique name', () => {
  const names = [...collect(RouteNames), ...LITERAL_ROUTE_NAMES];
  const repeated = names.filter((name, index) => names.indexOf(name) !== index);
  expect(repeated).toEqual([]);
  expect(names).not.toContain('');
});

it("lets no other name begin like the browser tab's, because the tab bar is hidden by that prefix", () => {
  const { HOME_TABS: _, BROWSER, ...rest } = RouteNames;
  expect(collect(rest).filter((name) => name.startsWith(BROWSER.HOME))).toEqual([]);
});
