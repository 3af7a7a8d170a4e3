import { readFileSync } from 'node:fs';
import { expect, it } from 'vitest';
import { CHART_LIBRARY_FILE, describeChartLibrary } from './write-chart-library';

it('the written file has the installed version of the library', () => {
  // Compared first: a difference of 200 kB would be printed.
  const isCurrent = readFileSync(CHART_LIBRARY_FILE, 'utf8') === describeChartLibrary();
  expect(isCurrent, 'The written copy is old. Run: npx tsx tools/write-chart-library.ts').toBe(true);
});
