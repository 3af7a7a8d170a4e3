import { candleScript } from './candleScript';
import { chartScript } from './chartScript';
import { LIGHTWEIGHT_CHARTS_LIBRARY } from './lightweightChartsLibrary';

/** Colours that the page starts with. Later changes are sent as messages. */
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
  /** Fraction of the height that the volume takes. */
  subPaneHeightRatio: number;
  /** Formats small prices as "0.0₈12". */
  useSubscriptPriceFormat: boolean;
  locale: string;
  decimalMark: string;
};

/** The HTML of the advanced chart's page. It makes no requests. */
export const createAdvancedChartTemplate = (config: ChartPageConfig): string => createChartPage(chartScript, config);

/** The HTML of the simple chart's page, which shows only candles. */
export const createTradingViewChartTemplate = (config: Pick<ChartPageConfig, 'colors' | 'locale'>): string =>
  createChartPage(candleScript, config);

/**
 * A page that contains the chart library and calls a script with the configuration. Its content security policy blocks
 * all requests.
 */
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

/** Text in the configuration must not close the script element. */
const inScript = (text: string) => text.replace(/<\/(?=script)/gi, '<\\/').replaceAll('<!--', '<\\!--');
