import { expect, it, onTestFinished } from 'vitest';
import { createAdvancedChartTemplate } from './createAdvancedChartTemplate';

const HOUR_MS = 3_600_000;
const color = '#000000';
const colors = {
  lineColor: color,
  successColor: color,
  errorColor: color,
  currentPriceColor: color,
  volumeSuccessColor: color,
  volumeErrorColor: color,
  background: '#ffffff',
  text: color,
  grid: color,
};

it('widens the margin for the name of a line that is added to a drawn chart', async () => {
  const config = { colors, subPaneHeightRatio: 0.2, useSubscriptPriceFormat: false, locale: 'en', decimalMark: '.' };
  const frame = document.createElement('iframe');
  frame.style.cssText = 'width: 400px; height: 300px';
  frame.srcdoc = createAdvancedChartTemplate(config).replace(
    '<div id="chart">',
    '<script>ReactNativeWebView = { postMessage() {} }</script>$&',
  );
  document.body.append(frame);
  onTestFinished(() => frame.remove());
  await new Promise((resolve) => frame.addEventListener('load', resolve));
  const page = frame.contentWindow as Window & typeof globalThis;
  const post = (type: string, payload: object) => page.postMessage(JSON.stringify({ type, payload }), '*');

  let isCut: boolean | undefined;
  const { fillText } = page.CanvasRenderingContext2D.prototype;
  page.CanvasRenderingContext2D.prototype.fillText = function (text, x, y) {
    if (text.startsWith('Entry')) {
      const width = this.measureText(text).width * { left: 1, start: 1, center: 0.5, right: 0, end: 0 }[this.textAlign];
      isCut = this.getTransform().transformPoint({ x: x + width }).x > this.canvas.width;
    }
    fillText.call(this, text, x, y);
  };
  const bars = Array.from({ length: 50 }, (_, hour) => {
    const price = 2500 + (hour % 7);
    return { time: hour * HOUR_MS, open: price, high: price + 2, low: price - 2, close: price, volume: 1 };
  });
  post('SET_OHLCV_DATA', { bars });
  await new Promise((resolve) => setTimeout(resolve, 300));
  post('SET_PRICE_LINES', { lines: [{ label: 'Entry', price: 2504.2, color }] });
  await expect.poll(() => isCut).toBeDefined();
  await expect.poll(() => isCut).toBe(false);
});
