import { expect, it, onTestFinished, vi } from 'vitest';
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
