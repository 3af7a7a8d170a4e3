/*
 * Decides whether the home screen shows the total profit or loss, and with which text and tone. It
 * is a pure function, so the component just draws the state it returns.
 */
import { formatPredictUnrealizedPnLStringParts } from '@nembra/predict-controller';
import { strings } from '~/locales/i18n';

export type UnrealizedPnlRowState = {
  show: boolean;
  isLoading: boolean;
  valueText?: string;
  tone: 'positive' | 'negative' | 'neutral';
};

const HIDDEN: UnrealizedPnlRowState = { show: false, isLoading: false, tone: 'neutral' };

/** The total profit or loss of the open positions, as shown on the home screen. */
export function getPredictHomepageUnrealizedPnlRowState({
  hasPositions,
  privacyMode,
  isPnlLoading,
  pnl,
}: {
  hasPositions: boolean;
  privacyMode: boolean;
  isPnlLoading: boolean;
  pnl?: { cashUpnl?: number; percentUpnl?: number };
}): UnrealizedPnlRowState {
  // Checked before loading, so privacy mode does not even show a placeholder.
  if (!hasPositions || privacyMode) return HIDDEN;
  if (isPnlLoading) return { show: true, isLoading: true, tone: 'neutral' };
  if (!pnl) return HIDDEN;
  // A missing field counts as zero, whereas a missing pnl hides the row.
  const { cashUpnl = 0, percentUpnl = 0 } = pnl;
  // The tone depends on the cash amount alone: -2.5 gives negative, and exactly 0 gives neutral.
  return {
    show: true,
    isLoading: false,
    valueText: strings(
      'predict.unrealized_pnl_value',
      formatPredictUnrealizedPnLStringParts({ cashUpnl, percentUpnl }),
    ),
    tone: cashUpnl > 0 ? 'positive' : cashUpnl < 0 ? 'negative' : 'neutral',
  };
}
