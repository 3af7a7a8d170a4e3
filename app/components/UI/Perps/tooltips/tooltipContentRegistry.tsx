import type { ComponentType } from 'react';
import { MarketHoursContent } from './MarketHoursContent';
import type { PerpsTooltipKey } from './tooltipTexts';

export type TooltipContentProps = { testID: string };

/** The terms that a text alone does not explain. */
export const tooltipContentRegistry: Partial<Record<PerpsTooltipKey, ComponentType<TooltipContentProps>>> = {
  market_hours: MarketHoursContent,
  after_hours_trading: MarketHoursContent,
};
