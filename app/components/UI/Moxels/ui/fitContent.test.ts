/*
 * Checks that fitContent copes with stray properties that the SDK accepts, and that its element
 * limit also stops texts without letters.
 */
import { Box, findElementFault, getElementChildren, type MoxelElement, Text } from '@nembra/moxel-sdk';
import { expect, it } from 'vitest';
import { fitContent } from './fitContent';

it.each([
  { content: null },
  { title: {} },
  { title: { props: 7 } },
  { content: [] },
  { content: { props: { children: [5] } } },
])('renders an element with an unexpected $content$title property', (stray) => {
  const box = Box({ children: Text({ children: 'Hello' }) });
  const element = { ...box, props: { ...box.props, ...stray } } as MoxelElement;
  expect(findElementFault(element)).toBeUndefined();
  expect(fitContent(element)).toMatchObject({ isCut: false, element: { type: 'Box' } });
});

it('counts empty texts towards the limit of elements', () => {
  // Empty strings use up no letters, so the count of elements is the one limit that can end this
  // loop.
  const { element, isCut } = fitContent(Text({ children: Array(100_000).fill('') }));
  expect(isCut).toBe(true);
  expect(getElementChildren(element).length).toBeLessThan(1000);
});
