import { BigNumber } from 'bignumber.js';
import type { TextKey } from '~/locales/i18n';

export const SMALL_DATASET_THRESHOLD = 10;
/** A touch within this part of a segment's width snaps to the nearest point. */
export const SMALL_DATASET_SNAP_RATIO = 0.5;
export const SMALL_DATASET_GRAPH_INSET = 20;
export const STANDARD_DATASET_GRAPH_INSET = 10;

export type ChartButton = { label: TextKey; value: number };

/** Timespans in days. */
export const CHART_BUTTONS: readonly ChartButton[] = [
  { label: 'stake.interactive_chart.timespan_buttons.7D', value: 7 },
  { label: 'stake.interactive_chart.timespan_buttons.1M', value: 30 },
  { label: 'stake.interactive_chart.timespan_buttons.3M', value: 90 },
  { label: 'stake.interactive_chart.timespan_buttons.6M', value: 180 },
];

export const DEFAULT_GRAPH_OPTIONS = {
  insetTop: 0,
  insetRight: 0,
  insetBottom: 0,
  insetLeft: 0,
  timespanButtons: CHART_BUTTONS,
};

export function getChartSegmentWidth(chartWidth: number, points: readonly unknown[]): number {
  return new BigNumber(chartWidth).div(points.length).decimalPlaces(6).toNumber();
}

export function calculateSegmentCenters(points: readonly unknown[], segmentWidth: number): number[] {
  return points.map((_, index) => index * segmentWidth + segmentWidth / 2);
}

/** "Thu, 01 Jan 1970". The pool counts its days in UTC, so the phone's time zone must not shift them. */
export const formatChartDate = (timestamp: number): string => new Date(timestamp).toUTCString().slice(0, 16);

export function getGraphInsetsByDataPointLength(count: number): { insetTop: number; insetBottom: number } {
  const inset = count <= SMALL_DATASET_THRESHOLD ? SMALL_DATASET_GRAPH_INSET : STANDARD_DATASET_GRAPH_INSET;
  return { insetTop: inset, insetBottom: inset };
}

export function calculateSnapThreshold(segmentWidth: number, count: number): number {
  return count <= SMALL_DATASET_THRESHOLD ? segmentWidth * SMALL_DATASET_SNAP_RATIO : 0;
}

/** Index of the point nearest to the touch, or -1 when none is within the threshold. */
export function findClosestPointIndex(x: number, centers: readonly number[], threshold: number, count: number): number {
  if (x === -1) return -1;
  const distances = centers.map((center) => Math.abs(center - x));
  const least = Math.min(...distances);
  return least <= threshold || count > SMALL_DATASET_THRESHOLD ? distances.indexOf(least) : -1;
}
