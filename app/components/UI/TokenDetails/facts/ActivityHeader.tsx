/*
 * Renders the heading of a token's activity with the token's name, else its symbol, or a general
 * title when both are empty.
 */
import { Text, TextVariant } from '@nembra/design-system';
import { strings } from '~/locales/i18n';
import type { TokenRecord } from '~/util/assets';

export function ActivityHeader({ asset }: { asset: Pick<TokenRecord, 'name' | 'symbol'> }) {
  const symbol = asset.name || asset.symbol;
  return (
    <Text variant={TextVariant.HeadingSm} accessibilityRole="header" twClassName="mt-4">
      {symbol ? strings('asset_overview.activity', { symbol }) : strings('drawer.transaction_activity')}
    </Text>
  );
}
