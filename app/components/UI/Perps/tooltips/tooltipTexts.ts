/*
 * Holds the translation keys of the title and text for each term that a tooltip can explain. The
 * table is the source of the key type, so a new entry here is at once accepted by the info button,
 * the sheet and the component registry.
 */
import type { TextKey } from '~/locales/i18n';

/** The text is absent if the term has its own component. */
type TooltipText = { title: TextKey; text?: TextKey };

/**
 * The type parameter keeps the literal name, so `textOf('fees')` has the exact type of
 * `perps.tooltips.fees.title` and `satisfies` can compare it with the known keys.
 */
const textOf = <Name extends string>(name: Name) =>
  ({ title: `perps.tooltips.${name}.title`, text: `perps.tooltips.${name}.text` }) as const;

/** The explanations of the terms on perps screens. */
export const TOOLTIP_TEXTS = {
  fees: textOf('fees'),
  closing_fees: textOf('closing_fees'),
  withdrawal_fees: textOf('withdrawal_fees'),
  receive: textOf('receive'),
  leverage: textOf('leverage'),
  liquidation_price: textOf('liquidation_price'),
  liquidation_distance: textOf('liquidation_distance'),
  margin: textOf('margin'),
  open_interest: textOf('open_interest'),
  funding_rate: textOf('funding_rate'),
  funding_payments: textOf('funding_payments'),
  geo_block: textOf('geo_block'),
  estimated_pnl: textOf('estimated_pnl'),
  limit_price: textOf('limit_price'),
  tp_sl: textOf('tp_sl'),
  close_position_you_receive: textOf('close_position_you_receive'),
  tpsl_count_warning: { title: 'perps.tooltips.tpsl_count_warning.title' },
  points: textOf('points'),
  market_hours: textOf('market_hours'),
  after_hours_trading: textOf('after_hours_trading'),
  oracle_price: textOf('oracle_price'),
  spread: textOf('spread'),
  pay_with: textOf('pay_with'),
  slippage: textOf('slippage'),
} as const satisfies Record<string, TooltipText>;

export type PerpsTooltipKey = keyof typeof TOOLTIP_TEXTS;
