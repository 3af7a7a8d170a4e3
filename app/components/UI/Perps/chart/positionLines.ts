import type { ThemeColors } from '@nembra/design-system';
import type { PerpsPosition } from '@nembra/perps-controller';
import type { PriceLine } from '~/components/UI/AdvancedChart';
import { strings } from '~/locales/i18n';

export type PositionLines = {
  side: 'long' | 'short';
  entryPrice: number;
  takeProfitPrice?: number;
  stopLossPrice?: number;
  liquidationPrice?: number;
};

type LinedPosition = { entryPrice?: string } & Pick<Partial<PerpsPosition>, 'takeProfitPrice' | 'stopLossPrice'> & {
    liquidationPrice?: string | null;
  };

/** The chart lines of a position. An invalid price gets no line. */
export function mapTpslToPositionLines(position: LinedPosition, size?: string): PositionLines | undefined {
  const entryPrice = readPrice(position.entryPrice);
  if (entryPrice === undefined) return undefined;
  const takeProfitPrice = readPrice(position.takeProfitPrice);
  const stopLossPrice = readPrice(position.stopLossPrice);
  const liquidationPrice = readPrice(position.liquidationPrice);
  return {
    side: Number.parseFloat(size ?? '') < 0 ? 'short' : 'long',
    entryPrice,
    ...(takeProfitPrice !== undefined && { takeProfitPrice }),
    ...(stopLossPrice !== undefined && { stopLossPrice }),
    ...(liquidationPrice !== undefined && { liquidationPrice }),
  };
}

function readPrice(text: string | null | undefined): number | undefined {
  const price = Number.parseFloat(text ?? '');
  return Number.isFinite(price) ? price : undefined;
}

export const getPerpsPositionLineColors = (theme: ThemeColors) => ({
  currentPrice: String(theme['text-default']),
  entry: String(theme['text-alternative']),
  takeProfit: String(theme['success-default']),
  stopLoss: String(theme['warning-default']),
  liquidation: String(theme['error-default']),
});

/** The lines with labels and colours for the chart. */
export function toPriceLines(lines: PositionLines | undefined, theme: ThemeColors): PriceLine[] {
  if (!lines) return [];
  const colors = getPerpsPositionLineColors(theme);
  const all = [
    { label: strings('perps.chart.take_profit'), price: lines.takeProfitPrice, color: colors.takeProfit },
    { label: strings('perps.chart.entry'), price: lines.entryPrice, color: colors.entry },
    { label: strings('perps.chart.stop_loss'), price: lines.stopLossPrice, color: colors.stopLoss },
    { label: strings('perps.chart.liquidation'), price: lines.liquidationPrice, color: colors.liquidation },
  ];
  return all.filter((line): line is PriceLine => line.price !== undefined);
}
