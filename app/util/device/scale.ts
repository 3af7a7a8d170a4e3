import { Dimensions, PixelRatio } from 'react-native';

export const IPHONE_6_WIDTH = 375;
export const IPHONE_6_HEIGHT = 667;

const DEFAULT_MODEL = { width: IPHONE_6_WIDTH, height: IPHONE_6_HEIGHT };
const MODELS: Record<number, typeof DEFAULT_MODEL> = { 1: { width: 375, height: 812 }, 2: { width: 414, height: 896 } };

type ScaleOptions = {
  /** The share of the difference that is applied, from 0 to 1. */
  factor?: number;
  scaleVertical?: boolean;
  /** True to enlarge a size on a larger screen; by default it only shrinks on a smaller one. */
  scaleUp?: boolean;
  /** Replaces the screen's width or height. */
  baseSize?: number;
  /** The key in `MODELS` of the screen for which the size was designed. */
  baseModel?: number;
};

export function scale(
  size: number,
  { factor = 1, scaleVertical = false, scaleUp = false, baseSize, baseModel = 0 }: ScaleOptions = {},
): number {
  const { width, height } = Dimensions.get('window');
  const model = MODELS[baseModel] ?? DEFAULT_MODEL;
  const measure = baseSize ?? (scaleVertical ? Math.max(width, height) : Math.min(width, height));
  const scaled = (measure / (scaleVertical ? model.height : model.width)) * size;
  return scaled <= size || scaleUp ? PixelRatio.roundToNearestPixel(size + (scaled - size) * factor) : size;
}

export function scaleVertical(size: number, options?: ScaleOptions): number {
  return scale(size, { scaleVertical: true, ...options });
}
