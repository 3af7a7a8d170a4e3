import { readFileSync, writeFileSync } from 'node:fs';
import { createRequire } from 'node:module';
import { fileURLToPath } from 'node:url';

/**
 * Writes the library that draws candles as a text, which the chart's page carries inside:
 * `npx tsx tools/write-chart-library.ts` after each update of `lightweight-charts`. Neither bundler can hand a script over
 * as a text by itself.
 */
export const CHART_LIBRARY_FILE = fileURLToPath(
  new URL('../app/components/UI/AdvancedChart/page/lightweightChartsLibrary.ts', import.meta.url),
);

/** The library moves dates inwards at the ends of the data only; where more can be scrolled to, it cuts them off. */
const MENDS = [
  ['l=this.kc()+n', 'l=Math.max(this.kc(),s.$a())+n'],
  ['o=this.Rc()-n', 'o=Math.min(this.Rc(),s.bi())-n'],
] as const;

function mend(script: string): string {
  return MENDS.reduce((text, [from, to]) => {
    if (text.split(from).length !== 2) throw new Error(`lightweight-charts has changed: "${from}" is not there once`);
    return text.replace(from, () => to);
  }, script);
}

export function describeChartLibrary(): string {
  const entry = createRequire(import.meta.url).resolve('lightweight-charts/package.json');
  const script = readFileSync(
    entry.replace(/package\.json$/, 'dist/lightweight-charts.standalone.production.js'),
    'utf8',
  );
  return [
    '// Written by tools/write-chart-library.ts, which also changes how dates at the edges are placed. The licence stands at',
    '// the beginning of the script.',
    '// biome-ignore-all format: a script in one piece',
    '// biome-ignore-all lint/suspicious/noTemplateCurlyInString: they belong to the script',
    `export const LIGHTWEIGHT_CHARTS_LIBRARY = ${JSON.stringify(mend(script))};`,
    '',
  ].join('\n');
}

if (process.argv[1] === fileURLToPath(import.meta.url)) writeFileSync(CHART_LIBRARY_FILE, describeChartLibrary());
