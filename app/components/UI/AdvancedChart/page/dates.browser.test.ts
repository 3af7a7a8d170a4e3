import { expect, it, onTestFinished, vi } from 'vitest';
import { cdp } from 'vitest/browser';
import { createAdvancedChartTemplate, createTradingViewChartTemplate } from './createAdvancedChartTemplate';
import { LIGHTWEIGHT_CHARTS_LIBRARY } from './lightweightChartsLibrary';

const HOUR_SECONDS = 3600;
const WIDTH = 320;

type Chart = {
  addSeries: (kind: unknown) => { setData: (points: { time: number; value: number }[]) => void };
  timeScale: () => { setVisibleLogicalRange: (range: { from: number; to: number }) => void };
  takeScreenshot: () => HTMLCanvasElement;
  remove: () => void;
};
type Library = { createChart: (root: HTMLElement, options: object) => Chart; LineSeries: unknown };

it('never cuts a date at the edges, also when scrolled into the middle of the data', () => {
  const script = document.createElement('script');
  script.textContent = LIGHTWEIGHT_CHARTS_LIBRARY;
  document.head.append(script);
  const root = document.createElement('div');
  document.body.append(root);
  const library = (window as unknown as { LightweightCharts: Library }).LightweightCharts;
  const chart = library.createChart(root, {
    width: WIDTH,
    height: 200,
    timeScale: { fixLeftEdge: true, fixRightEdge: true, tickMarkFormatter: () => '29. Dez.' },
  });
  const drawText = vi.spyOn(CanvasRenderingContext2D.prototype, 'fillText');
  onTestFinished(() => {
    drawText.mockRestore();
    chart.remove();
    root.remove();
    script.remove();
  });
  const points = Array.from({ length: 400 }, (_, hour) => ({ time: hour * HOUR_SECONDS, value: 1 + (hour % 7) }));
  chart.addSeries(library.LineSeries).setData(points);

  const cut: string[] = [];
  drawText.mockImplementation(function (this: CanvasRenderingContext2D, text, x) {
    const half = this.measureText(text).width / 2;
    if (this.textAlign === 'center' && (x - half < -1 || x + half > this.canvas.clientWidth + 1)) cut.push(text);
  });
  for (let from = 100; from < 200; from += 3) {
    chart.timeScale().setVisibleLogicalRange({ from, to: from + 100 });
    chart.takeScreenshot();
  }
  expect(drawText).toHaveBeenCalled();
  expect(cut).toEqual([]);
});

const black = '#000000';
const config = {
  colors: {
    lineColor: black,
    successColor: black,
    errorColor: black,
    currentPriceColor: black,
    volumeSuccessColor: black,
    volumeErrorColor: black,
    background: '#ffffff',
    text: black,
    grid: black,
  },
  subPaneHeightRatio: 0.2,
  useSubscriptPriceFormat: false,
  locale: 'en',
  decimalMark: '.',
};
const candles = [0, 1, 2].map((hour) => ({
  time: Date.UTC(2026, 0, 31, 23 + hour),
  open: 2500,
  high: 2502,
  low: 2498,
  close: 2501,
  volume: 1,
}));

it.each([
  {
    chart: 'simple',
    html: createTradingViewChartTemplate(config),
    message: { type: 'SET_CANDLESTICK_DATA', data: { candles }, visibleCandleCount: 3 },
  },
  {
    chart: 'advanced',
    html: createAdvancedChartTemplate(config),
    message: { type: 'SET_OHLCV_DATA', payload: { bars: candles } },
  },
])("labels the $chart chart in the phone's own time, with months where it marks them", async ({ html, message }) => {
  const setTimeZone = (timezoneId: string) => cdp().send('Emulation.setTimezoneOverride', { timezoneId });
  await setTimeZone('America/New_York');
  const frame = document.createElement('iframe');
  onTestFinished(async () => {
    frame.remove();
    await setTimeZone('');
  });
  frame.style.cssText = 'width: 400px; height: 300px';
  frame.srcdoc = html.replace('<div id="chart">', '<script>ReactNativeWebView = { postMessage() {} }</script>$&');
  document.body.append(frame);
  await new Promise((resolve) => frame.addEventListener('load', resolve));
  const page = frame.contentWindow as Window & typeof globalThis;
  const drawText = vi.spyOn(page.CanvasRenderingContext2D.prototype, 'fillText');
  page.postMessage(JSON.stringify(message), '*');
  const labels = expect.arrayContaining(['Feb', '20:00']);
  await expect.poll(() => drawText.mock.calls.map(([text]) => text)).toEqual(labels);
});
