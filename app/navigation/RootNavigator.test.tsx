/*
 * Checks the route tree without rendering it. The screen tables are turned into plain nodes once,
 * when the module loads, and both tests read that tree: one compares its names with the known
 * ones, the other follows the targets of menu and settings rows.
 */
import { expect, it } from 'vitest';
import { MENU_ENTRIES } from '~/screens/Menu/menuEntries';
import { SETTINGS_ROWS } from '~/screens/Settings';
import type { ScreenTable } from '~/util/navigation/createStack';
import { getAllRouteValues } from '~/util/navigation/navUtils';
import { RootNavigator } from './RootNavigator';
import { LITERAL_ROUTE_NAMES, RouteNames } from './routes';

type RouteNode = { name: string; component: unknown; children: RouteNode[] };

const tree = toNodes(RootNavigator.screens);
const flatten = (nodes: RouteNode[]): RouteNode[] => nodes.flatMap((node) => [node, ...flatten(node.children)]);

it('has a screen and a known name for every route', () => {
  const known = new Set([...getAllRouteValues(RouteNames), ...LITERAL_ROUTE_NAMES]);
  // Calling `getComponent` while the tree is built reveals an import that gives undefined. The
  // names of faulty routes are compared with an empty list, so a failure prints them.
  const faulty = flatten(tree).filter(({ name, component }) => !known.has(name) || !component);
  expect(faulty.map(({ name }) => name)).toEqual([]);
});

it.each([
  ...Object.values(MENU_ENTRIES).flatMap((entries) =>
    entries.map((row) => ({ ...row, from: RouteNames.ACCOUNTS_MENU })),
  ),
  ...SETTINGS_ROWS.map((row) => ({ ...row, from: RouteNames.SETTINGS.ROOT })),
])('finds every route that $testID opens', ({ from, target: [name, params] }) => {
  // React Navigation looks for a route in the screen's own stack and then in the enclosing ones, but not in sibling
  // stacks.
  let found = getStacksAround(from, tree)
    ?.flat()
    .find((node) => node.name === name);
  type Nested = { screen?: string; params?: Nested } | undefined;
  // Goes one level down for each `screen`: a target { screen: 'A', params: { screen: 'B' } } needs
  // A among the children of the route and B among those of A. A missing step leaves undefined to
  // the end.
  for (let nested = params as Nested; nested?.screen; nested = nested.params) {
    const { screen } = nested;
    found = found?.children.find((node) => node.name === screen);
  }
  expect(found).toBeDefined();
});

function toNodes(screens: ScreenTable = {}): RouteNode[] {
  return Object.entries(screens).map(([name, { getComponent }]) => {
    const component = getComponent();
    // Only stacks have `screens`. For a plain screen the default {} ends the recursion with no
    // children.
    return { name, component, children: toNodes((component as { screens?: ScreenTable } | undefined)?.screens) };
  });
}

/** The stacks around a screen, innermost first. */
function getStacksAround(name: string, stack: RouteNode[]): RouteNode[][] | undefined {
  if (stack.some((node) => node.name === name)) return [stack];
  const inner = stack.map(({ children }) => getStacksAround(name, children)).find(Boolean);
  // Each level appends its own stack on the way back, which puts the root last.
  return inner && [...inner, stack];
}
