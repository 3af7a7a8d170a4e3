import { PERPS_EVENT_PROPERTY, PERPS_EVENT_VALUE } from '@nembra/perps-controller';
import { useState } from 'react';
import { KestlyticsEvents } from '~/core/Analytics';
import { strings } from '~/locales/i18n';
import { formatPerpsPrice } from '~/util/perps';
import { usePerpsAnalyticsTracker } from '../hooks/usePerpsAnalyticsTracker';
import { usePerpsTopOfBook } from '../hooks/usePerpsTopOfBook';
import { canonicalizeOrderPrice } from '../maths/orderAmounts';
import { KeypadEntrySheet } from '../parts/KeypadEntrySheet';
import { PerpsOrderSelectorsIDs as ids } from '../testIds';

const MOST_DECIMALS = 6;

/** Sets the price of a limit order. */
export function PerpsLimitPriceSheet({
  asset,
  direction,
  limitPrice,
  marketPrice,
  szDecimals,
  onConfirm,
  onClose,
}: {
  asset: string;
  direction: 'long' | 'short';
  limitPrice: string;
  marketPrice?: number;
  /** Undefined until the exchange has sent the market's rules, which are needed to round the price. */
  szDecimals: number | undefined;
  onConfirm: (price: string) => void;
  onClose: () => void;
}) {
  const { track } = usePerpsAnalyticsTracker();
  const top = usePerpsTopOfBook({ symbol: asset });
  const [entry, setEntry] = useState<{ text: string; method?: string }>({ text: limitPrice });
  const pick = (label: string, price: string | number | undefined) => {
    const isKnown = price !== undefined && szDecimals !== undefined;
    const text = isKnown ? canonicalizeOrderPrice(String(price), szDecimals) : undefined;
    return { label, ...(text && { onPress: () => setEntry({ text, method: PERPS_EVENT_VALUE.INPUT_METHOD.PRESET }) }) };
  };

  const confirm = () => {
    if (entry.method) {
      track(KestlyticsEvents.PERPS_UI_INTERACTION, {
        [PERPS_EVENT_PROPERTY.INTERACTION_TYPE]: PERPS_EVENT_VALUE.INTERACTION_TYPE.SETTING_CHANGED,
        [PERPS_EVENT_PROPERTY.SETTING_TYPE]: 'limit_price',
        [PERPS_EVENT_PROPERTY.INPUT_METHOD]: entry.method,
        [PERPS_EVENT_PROPERTY.ASSET]: asset,
        [PERPS_EVENT_PROPERTY.DIRECTION]: direction,
      });
    }
    // Rounded as the exchange requires, so that the form shows the price that is sent.
    onConfirm(canonicalizeOrderPrice(entry.text, szDecimals) ?? '');
  };

  return (
    <KeypadEntrySheet
      title={strings('perps.order.limit_price')}
      text={entry.text}
      prefix="$"
      decimals={MOST_DECIMALS}
      note={
        marketPrice === undefined
          ? undefined
          : strings('perps.order.price_now', { price: formatPerpsPrice(marketPrice) })
      }
      quickAmounts={[
        pick(strings('perps.order.best_bid'), top?.bestBid),
        pick(strings('perps.order.mid_price'), marketPrice),
        pick(strings('perps.order.best_ask'), top?.bestAsk),
      ]}
      obstacle={szDecimals === undefined ? strings('perps.order.validation.no_rules') : undefined}
      onChange={(text) => setEntry({ text, method: 'keypad' })}
      onConfirm={confirm}
      onClose={onClose}
      testID={ids.LIMIT_PRICE_SHEET}
    />
  );
}
