/*
 * Picks a market's category and draws it as a small coloured label. The keys of LABELS define
 * which categories exist, while LOOKS only adds colours for some of them.
 */
import { FontWeight, Text, TextColor, TextVariant, useTailwind } from '@nembra/design-system';
import type { PerpsMarketData } from '@nembra/perps-controller';
import { View } from 'react-native';
import { strings } from '~/locales/i18n';

/**
 * The ground holds class names for the box; the colour applies to the text.
 */
type Look = { ground: string; color: TextColor };

/**
 * Keyed by any string, so a category may be absent: "index", "etf" and "pre-ipo" have no entry and
 * get the look of OTHER.
 */
const LOOKS: Readonly<Record<string, Look>> = {
  experimental: { ground: 'bg-primary-muted', color: TextColor.PrimaryDefault },
  dex: { ground: 'border border-default bg-default', color: TextColor.TextAlternative },
  stock: { ground: 'bg-info-muted', color: TextColor.InfoDefault },
  commodity: { ground: 'bg-success-muted', color: TextColor.SuccessDefault },
  crypto: { ground: 'bg-primary-muted', color: TextColor.PrimaryDefault },
  forex: { ground: 'bg-error-muted', color: TextColor.ErrorDefault },
};
const OTHER: Look = { ground: 'bg-alternative', color: TextColor.TextDefault };

/**
 * A key added here becomes a valid BadgeType at once, and needs a translation but no entry in
 * LOOKS.
 */
const LABELS = {
  experimental: 'perps.market.badge.experimental',
  dex: 'perps.market.badge.dex',
  stock: 'perps.market.badge.stock',
  commodity: 'perps.market.badge.commodity',
  crypto: 'perps.market.badge.crypto',
  forex: 'perps.market.badge.forex',
  index: 'perps.market.badge.index',
  etf: 'perps.market.badge.etf',
  'pre-ipo': 'perps.market.badge.pre-ipo',
} as const;

export type BadgeType = keyof typeof LABELS;

/** The badge for markets other than the main exchange's coins. */
export function getMarketBadgeType({ marketType, marketSource }: PerpsMarketData): BadgeType | undefined {
  // The market's own type wins: a "stock" with a source stays "stock". A source alone gives
  // "experimental", and neither gives no badge.
  return marketType ?? (marketSource ? 'experimental' : undefined);
}

/** A small label with the market's category. */
export function PerpsBadge({ type, customLabel, testID }: { type: BadgeType; customLabel?: string; testID?: string }) {
  const tw = useTailwind();
  const { ground, color } = LOOKS[type] ?? OTHER;
  return (
    <View style={tw('rounded-md px-1.5 py-0.5', ground)} testID={testID}>
      <Text variant={TextVariant.BodyXs} fontWeight={FontWeight.Bold} color={color} numberOfLines={1}>
        {customLabel ?? strings(LABELS[type])}
      </Text>
    </View>
  );
}
