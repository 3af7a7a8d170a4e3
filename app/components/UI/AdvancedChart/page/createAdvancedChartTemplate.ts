import { candleScript } from './candleScript';
import { chartScript } from './chartScript';
import { LIGHTWEIGHT_CHARTS_LIBRARY } from './lightweightChartsLibrary';

/** What a page is built with, and is told again only when it changes. */
export type ChartColors = {
  lineColor: string;
  successColor: string;
  errorColor: string;
  currentPriceColor: string;
  volumeSuccessColor: string;
  volumeErrorColor: string;
  background: string;
  text: string;
  grid: string;
};

export type ChartPageConfig = {
  colors: ChartColors;
  /** How much of the height the volume takes. */
  subPaneHeightRatio: number;
  /** Writes small prices as "0.0₈12". */
  useSubscriptPriceFormat: boolean;
  locale: string;
  decimalMark: string;
};

/** The whole page of a chart: it fetches nothing and may not. */
export const createAdvancedChartTemplate = (config: ChartPageConfig): string => createChartPage(chartScript, config);

/** The page of the simpler chart, which draws candles and nothing else. */
export const createTradingViewChartTemplate = (config: Pick<ChartPageConfig, 'colors' | 'locale'>): string =>
  createChartPage(candleScript, config);

/** A page with the library that draws, and a script that is called with the configuration. It may fetch nothing. */
export function createChartPage<Config extends { colors: Pick<ChartColors, 'background'> }>(
  script: string,
  config: Config,
): string {
  const policy = "default-src 'none'; script-src 'unsafe-inline'; style-src 'unsafe-inline'; img-src data:";
  return `<!doctype html><html><head><meta charset="utf-8">
<meta http-equiv="Content-Security-Policy" content="${policy}">
<meta name="viewport" content="width=device-width, initial-scale=1, maximum-scale=1">
<style>html,body,#chart{margin:0;height:100%;width:100%;overflow:hidden;background:${config.colors.background}}</style>
</head><body><div id="chart"></div>
<script>${inScript(LIGHTWEIGHT_CHARTS_LIBRARY)}</script>
<script>(${script})(${inScript(JSON.stringify(config))})</script>
</body></html>`;
}

/** No text inside a script may end it. */
const inScript = (text: string) => text.replace(/<\/(?=script)/gi, '<\\/').replaceAll('<!--', '<\\!--');
