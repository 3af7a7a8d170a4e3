import { readFileSync, writeFileSync } from 'node:fs';
import { createRequire } from 'node:module';
import { fileURLToPath } from 'node:url';

/**
 * Writes the library that draws candles as a text, which the chart's page carries inside: `tsx tools/write-chart-library.ts`
 * after each update of `lightweight-charts`. Neither bundler can hand a script over as a text by itself.
 */
export const CHART_LIBRARY_FILE = fileURLToPath(
  new URL('../app/components/UI/AdvancedChart/page/lightweightChartsLibrary.ts', import.meta.url),
);

export function describeChartLibrary(): string {
  const entry = createRequire(import.meta.url).resolve('lightweight-charts/package.json');
  const script = readFileSync(
    entry.replace(/package\.json$/, 'dist/lightweight-charts.standalone.production.js'),
    'utf8',
  );
  return [
    '// Written by tools/write-chart-library.ts. The licence stands at the beginning of the script.',
    '// biome-ignore-all format: a script in one piece',
    '// biome-ignore-all lint/suspicious/noTemplateCurlyInString: they belong to the script',
    `export const LIGHTWEIGHT_CHARTS_LIBRARY = ${JSON.stringify(script)};`,
    '',
  ].join('\n');
}

if (process.argv[1] === fileURLToPath(import.meta.url)) writeFileSync(CHART_LIBRARY_FILE, describeChartLibrary());
