/*
 * Checks which SVG sources `isSafeDrawing` accepts and which it refuses. The table pairs each
 * markup with the expected answer, and covers outside pictures, circular references, repeated
 * references, deep nesting and broken tags.
 */
import { expect, it } from 'vitest';
import { isSafeDrawing } from './isSafeDrawing';

/**
 * The declaration and the comment with a `>` in it stand before every wrapped drawing, so each of
 * these cases also needs the parser to skip them correctly.
 */
const svg = (inside: string) =>
  `<?xml version="1.0"?><!-- a > b --><svg xmlns="http://www.w3.org/2000/svg">${inside}</svg>`;
/**
 * Each group refers twice to the one before it. With the two elements of `g0`, 18 steps reach over
 * a million drawn elements, far above the limit of 50,000, while the chain of 18 stays within the
 * limit of 20. The count is therefore what refuses it.
 */
const doubling = (steps: number) =>
  Array.from({ length: steps }, (_, at) => `<g id="g${at + 1}"><use href="#g${at}"/><use href="#g${at}"/></g>`).join(
    '',
  );

// The 4096 references to a group of two elements count as 12,291 drawn elements, which is within
// the limit.
it.each([
  [
    'a plain drawing',
    svg('<defs><linearGradient id="a"/></defs><rect fill="url(#a)"/><text title="x > y">Hi</text>'),
    true,
  ],
  ['pixels made of one another', svg(`<g id="p"><rect/></g>${'<use href="#p"/>'.repeat(4096)}`), true],
  ['a picture inside', svg('<image href="data:image/png;base64,AAAA"/>'), true],
  ['a picture elsewhere', svg('<image xlink:href="https://eyes.example/me.png"/>'), false],
  ['what holds itself', svg('<g id="a"><use href="#a"/></g>'), false],
  ['what holds itself, written otherwise', svg("<g id='a'><use xlink:href = '&#x23;a'/></g>"), false],
  ['two that hold one another', svg('<mask id="a" mask="url(#b)"/><g id="b"><path mask="url( \'#a\' )"/></g>'), false],
  ['what doubles at each step', svg(`<g id="g0"><rect/></g>${doubling(18)}<use href="#g18"/>`), false],
  ['a nest without a bottom', svg('<g>'.repeat(5000)), false],
  ['a tag without an end', `${svg('')}${'<a "'.repeat(50_000)}`, false],
])('decides whether a phone can draw %s', (_, markup, isSafe) => {
  expect(isSafeDrawing(markup)).toBe(isSafe);
});
