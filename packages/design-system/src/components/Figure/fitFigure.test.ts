import { expect, it } from 'vitest';
import { splitDecimals } from './fitFigure';

it.each([
  { amount: '$12,739.98', main: '$12,739', quiet: '.98' },
  { amount: '12.739,98 €', main: '12.739', quiet: ',98 €' },
  { amount: '-41.000 $', main: '-41.000 $', quiet: '' },
  { amount: '$2,499.7', main: '$2,499', quiet: '.7' },
  { amount: '10.565,170019', decimalMark: ',', main: '10.565', quiet: ',170019' },
  { amount: '10,565', decimalMark: '.', main: '10,565', quiet: '' },
])('only the decimals of $amount are quieter', ({ amount, decimalMark, main, quiet }) => {
  expect(splitDecimals(amount, decimalMark)).toEqual({ main, quiet });
});
