/*
 * Maps terms to the component shown in their tooltip, below the text if there is one. The map is
 * partial: a lookup gives undefined for the other terms, and the sheet then shows the text alone.
 */
import type { ComponentType } from 'react';
import { FeesTooltipContent } from './FeesTooltipContent';
import { MarketHoursContent } from './MarketHoursContent';
import { TPSLCountWarningTooltipContent } from './TPSLCountWarningTooltipContent';
import type { PerpsTooltipKey } from './tooltipTexts';

export type TooltipContentProps = { testID: string };

/** Terms whose explanation needs its own component. */
export const tooltipContentRegistry: Partial<Record<PerpsTooltipKey, ComponentType<TooltipContentProps>>> = {
  fees: FeesTooltipContent,
  closing_fees: FeesTooltipContent,
  tpsl_count_warning: TPSLCountWarningTooltipContent,
  market_hours: MarketHoursContent,
  after_hours_trading: MarketHoursContent,
};
