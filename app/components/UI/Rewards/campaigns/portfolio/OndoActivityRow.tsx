import { AvatarIcon, type IconName, ListItem } from '@nembra/design-system';
import type { OndoActivity } from '@nembra/rewards-controller';
import { useMask } from '~/hooks/useMask';
import { locale, strings } from '~/locales/i18n';
import { getIntlDateTimeFormatter } from '~/util/intl';
import { formatSignedUsd, formatUsd } from '../../utils/formatUtils';

const TYPES = {
  DEPOSIT: { icon: 'Received', label: 'rewards.ondo_campaign_activity.type_deposit' },
  WITHDRAW: { icon: 'Arrow2UpRight', label: 'rewards.ondo_campaign_activity.type_withdraw' },
  REBALANCE: { icon: 'SwapHorizontal', label: 'rewards.ondo_campaign_activity.type_rebalance' },
  EXTERNAL_OUTFLOW: { icon: 'Send', label: 'rewards.ondo_campaign_activity.type_external_outflow' },
} as const satisfies Record<OndoActivity['type'], { icon: IconName; label: string }>;

type OndoActivityRowProps = {
  entry: OndoActivity;
  /** Set if the date is already in the header above. */
  timeOnly?: boolean;
  testID?: string;
};

/** Shows a movement of the member's tokenised stocks. */
export function OndoActivityRow({ entry, timeOnly = false, testID }: OndoActivityRowProps) {
  const mask = useMask();
  const { type, tokenSymbol, tokenName, timestamp } = entry;
  const { icon, label } = TYPES[type];
  const date = timeOnly ? {} : ({ month: 'short', day: 'numeric' } as const);
  // The headers above use days in UTC.
  const format = getIntlDateTimeFormatter(locale, { ...date, hour: 'numeric', minute: '2-digit', timeZone: 'UTC' });
  return (
    <ListItem
      avatar={<AvatarIcon iconName={icon} size="lg" />}
      title={strings(label)}
      description={format.format(new Date(timestamp))}
      value={mask(formatActivityAmount(entry))}
      subvalue={tokenSymbol.toUpperCase() || tokenName}
      testID={testID}
    />
  );
}

/** A rebalancing has no sign. */
export function formatActivityAmount({ type, usdValue }: Pick<OndoActivity, 'type' | 'usdValue'>): string {
  if (type !== 'REBALANCE') return formatSignedUsd(usdValue);
  const value = typeof usdValue === 'string' ? Number.parseFloat(usdValue) : usdValue;
  return value === null || Number.isNaN(value) ? '—' : formatUsd(value);
}
