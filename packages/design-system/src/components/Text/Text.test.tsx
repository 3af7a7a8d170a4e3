/*
 * Renders `Text` in a real browser and reads the computed style, to check which font is requested
 * and at which weight. Latin text must get its weight from the face alone, other scripts from the
 * system font.
 */
import { FontWeight, Text, TextVariant } from '@nembra/design-system';
import { expect, it } from 'vitest';
import { render } from 'vitest-browser-react';

it.each([
  { name: 'the weight of its variant', props: { variant: TextVariant.BodyLg }, face: 'Geist-Medium' },
  { name: 'a weight of its own', props: { fontWeight: FontWeight.Bold }, face: 'Geist-SemiBold' },
  { name: 'a weight from a class', props: { twClassName: 'font-medium italic' }, face: 'Geist-MediumItalic' },
  { name: 'a weight from a style', props: { style: { fontWeight: '800' } as const }, face: 'Geist-SemiBold' },
])('draws $name with one font face and no artificial bold', async ({ props, face }) => {
  const screen = await render(<Text {...props}>Safe</Text>);
  const style = getComputedStyle(screen.getByText('Safe').element());
  expect(style.fontFamily.split(',')[0]).toBe(face);
  // The face already holds the weight; anything above 400 here could make the browser thicken it
  // again.
  expect(style.fontWeight).toBe('400');
});

it.each(['Κωδικός', 'パスワード'])("draws %s in the phone's font, in its weight", async (text) => {
  const screen = await render(<Text fontWeight={FontWeight.Bold}>{text}</Text>);
  const style = getComputedStyle(screen.getByText(text).element());
  expect(style.fontFamily).not.toContain('Geist');
  // No Geist face is used here, so the weight has to remain in the style.
  expect(style.fontWeight).toBe('600');
});
