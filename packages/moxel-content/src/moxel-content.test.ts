import {
  Bold,
  Box,
  Button,
  Card,
  Container,
  Footer,
  Image,
  Input,
  Italic,
  Link,
  type MoxelElement,
  makeElementDev,
  Text,
  Tooltip,
} from '@nembra/moxel-sdk';
import * as v from 'valibot';
import { expect, it, vi } from 'vitest';
import {
  type Component,
  ComponentOrElementStruct,
  type ContentHooks,
  getElementFromComponent,
  getTextChildren,
  serialiseElements,
  validateElements,
  walkElements,
} from './index';

const hooks: ContentHooks = {
  isOnPhishingList: (url) => url.startsWith('https://trap.test'),
  getMoxel: (id) => (id === 'npm:@maker/weather' ? {} : undefined),
  getAccountByAddress: () => undefined,
  hasPermission: () => false,
};
const fault = (element: MoxelElement, changes: Partial<ContentHooks> = {}) => {
  try {
    validateElements(element, { ...hooks, ...changes });
  } catch (error) {
    return (error as Error).message;
  }
  return undefined;
};

it.each([
  ['https://weather.test/today', undefined],
  ['https://trap.test/x', 'Invalid URL: The specified URL is not allowed.'],
  ['http://weather.test', 'Invalid URL: Protocol must be one of: https:, mailto:, nembra:.'],
  ['javascript:alert(1)', 'Invalid URL: Protocol must be one of: https:, mailto:, nembra:.'],
  ['no address', 'Invalid URL: Unable to parse URL.'],
  ['mailto:a@weather.test,b@weather.test', undefined],
  ['mailto:a@weather.test,b@trap.test', 'Invalid URL: The specified URL is not allowed.'],
  ['mailto:nobody', 'Invalid URL: Unable to parse email address "nobody".'],
  ['nembra://client/', undefined],
  ['nembra://moxel/npm:@maker/weather/home', undefined],
  ['nembra://moxel/npm:@maker/gone/home', 'Invalid URL: The Moxel being navigated to is not installed.'],
  ['nembra://connect/mwp?p=1', 'Invalid URL: Unable to parse URL.'],
])('validates the link %s', (href, reason) => {
  const link = Link({ href, children: 'here' });
  expect(fault(Text({ children: ['see ', Bold({ children: link })] }))).toBe(reason);
  // Links in properties are shown too.
  expect(fault(Box({ children: Tooltip({ content: link, children: 'what?' }) }))).toBe(reason);
  expect(fault(Card({ title: link }))).toBe(reason);
});

it('allows a Moxel to show external pictures only with network access', () => {
  const refusal = 'Using external images is only permitted with the `endowment:network-access` permission.';
  const outside = 'https://weather.test/sun.png';
  expect(fault(Image({ src: '<svg xmlns="http://www.w3.org/2000/svg"/>' }))).toBeUndefined();
  expect(fault(Image({ src: outside }))).toBe(refusal);
  expect(fault(Card({ title: 'Sun', image: outside }))).toBe(refusal);
  const hasPermission = vi.fn(() => true);
  expect(fault(Image({ src: outside }), { hasPermission })).toBeUndefined();
  expect(hasPermission).toHaveBeenCalledWith('endowment:network-access');
});

it('converts the older format of a screen', () => {
  const panel: Component = {
    type: 'panel',
    children: [
      { type: 'text', value: '**Pay** 1\\.5 now or *later*\n\n[here](https://weather.test)' },
      { type: 'text', value: '# A heading alone' },
      { type: 'input', name: 'city', inputType: 'text', label: 'City' },
    ],
  };
  expect(v.parse(ComponentOrElementStruct, panel)).toEqual(panel);
  const children = [Bold({ children: ['Pay'] }), ' 1', '.', '5 now or ', Italic({ children: ['later'] })];
  const element = getElementFromComponent(panel) as MoxelElement<'Box'>;
  expect(element.props.children).toMatchObject([
    {
      type: 'Text',
      props: { children: [...children, '\n\n', Link({ href: 'https://weather.test', children: 'here' })] },
    },
    { type: 'Text', props: { children: [] } },
    { type: 'Field', props: { label: 'City', children: Input({ name: 'city', type: 'text' }) } },
  ]);
  const long: Component = { type: 'text', value: 'a'.repeat(50_001) };
  expect(() => getElementFromComponent(long)).toThrow('The text in a Moxel UI may not be larger than 50 kB.');
});

const nest = (levels: number, wrap: (inner: unknown) => unknown, inner: unknown): unknown =>
  levels === 0 ? inner : wrap(nest(levels - 1, wrap, inner));

it.each<[string, unknown, string]>([
  ['an unknown kind', { type: 'constructor', props: {} }, 'There is no element "constructor".'],
  ['a property of another type', Text({ children: 'a', color: 7 as never }), '"color" of "Text"'],
  ['a child in the wrong place', Text({ children: Input({ name: 'a' }) }), '"Text" may not hold "Input".'],
  ['text where elements stand', Box({ children: 'a' }), '"Box" holds elements, not text.'],
  ['a screen within a screen', Box({ children: Container({ children: Text({}) }) }), 'may not hold "Container"'],
  ['an older panel with a field of its own', { type: 'panel', children: [], extra: 1 }, 'extra'],
  ['endless elements', nest(5000, (children) => ({ type: 'Box', props: { children } }), undefined), 'nested'],
  ['endless panels', nest(5000, (child) => ({ type: 'panel', children: [child] }), { type: 'divider' }), 'nested'],
  ['endless lists', { type: 'Box', props: { children: nest(5000, (list) => [list], 'a') } }, 'must be a record'],
])('refuses %s', (_, content, reason) => {
  const { issues } = v.safeParse(ComponentOrElementStruct, content);
  expect(issues?.map(({ message }) => message).join()).toContain(reason);
});

it('accepts a whole screen with its footer, and reports an author’s mistake at once', () => {
  const footer = Footer({ children: Button({ name: 'go', children: 'Go' }) });
  const screen = Container({ children: [Box({ children: [false, null, [Text({ children: 'Hi' })]] }), footer] });
  expect(v.is(ComponentOrElementStruct, screen)).toBe(true);
  expect(v.is(ComponentOrElementStruct, Container({ children: [footer, Box({})] }))).toBe(false);
  expect(() => makeElementDev('Heading', { children: Text({}) })).toThrow('"Heading" may not hold "Text"');
});

it('serialises and visits a tree', () => {
  const tree = Box({
    children: [Text({ children: ['Hi ', Bold({ children: 'you' })], color: 'muted' }), Input({ name: 'a' })],
  });
  expect(serialiseElements(tree)).toBe(
    [
      '<Box>',
      '  <Text color="muted">',
      '    Hi ',
      '    <Bold>',
      '      you',
      '    </Bold>',
      '  </Text>',
      '  <Input name="a" />',
      '</Box>',
    ].join('\n'),
  );
  const visited: string[] = [];
  walkElements(tree, ({ type }, depth) => void visited.push(`${type}${depth}`));
  expect(visited).toEqual(['Box0', 'Text1', 'Bold2', 'Input1']);
  expect(walkElements(tree, ({ type }) => (type === 'Text' ? 'found' : undefined))).toBe('found');
});

it('parses malicious Markdown quickly', () => {
  const start = performance.now();
  for (const piece of ['[', '*a ', '[a](', '<a ', '> ', '![[', '`a']) {
    try {
      getTextChildren(piece.repeat(50_000 / piece.length));
    } catch {
      // Refusing the text is fine too.
    }
  }
  expect(performance.now() - start).toBeLessThan(3000);
});
