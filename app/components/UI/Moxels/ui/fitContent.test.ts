import { Box, findElementFault, type MoxelElement, Text } from '@nembra/moxel-sdk';
import { expect, it } from 'vitest';
import { fitContent } from './fitContent';

it.each([{ content: null }, { title: {} }, { title: { props: 7 } }, { content: [] }])(
  'draws an element that bears $content$title where it has no such property',
  (stray) => {
    const box = Box({ children: Text({ children: 'Hello' }) });
    const element = { ...box, props: { ...box.props, ...stray } } as MoxelElement;
    expect(findElementFault(element)).toBeUndefined();
    expect(fitContent(element)).toMatchObject({ isCut: false, element: { type: 'Box' } });
  },
);
