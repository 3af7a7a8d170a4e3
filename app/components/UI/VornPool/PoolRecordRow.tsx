import { ListItem } from '@nembra/design-system';
import { formatTokenQuantity } from '@nembra/primitives';
import { VornPoolRecordKind as Kind, type VornDailyPoolRecord, type VornPublicConfig } from '@nembra/vorn-protocol';
import { useMaskHeld, writeAmount } from '~/components/UI/VornCommerce';
import { locale, strings, type TextKey } from '~/locales/i18n';
import { formatVornRawAmount } from '~/util/vorn';
import { writeVornTime } from '~/util/vorn/write-time';

const KEY_BY_KIND = new Map<string, TextKey>([
  [Kind.Credit, 'vorn_pool.record_credit'],
  [Kind.Redemption, 'vorn_pool.record_redemption'],
  [Kind.Withdrawal, 'vorn_pool.record_withdrawal'],
]);

/** On a small phone, one line would cut off the time zone. */
const TWO_LINES = { numberOfLines: 2 };

/** One entry of the daily pool's ledger. */
export function PoolRecordRow({ record, config }: { record: VornDailyPoolRecord; config: VornPublicConfig }) {
  const maskHeld = useMaskHeld();
  const { id, kind, amountUWad, vornRaw, occurredAt } = record;
  const key = KEY_BY_KIND.get(kind);
  const usdt = amountUWad && `${formatTokenQuantity(formatVornRawAmount(amountUWad, 18, 4), locale, 4)} USDT`;
  const vorn = vornRaw && `${writeAmount(vornRaw, config.vornDecimals)} VORN`;
  const [amount, detail] = kind === Kind.Credit ? [usdt, vorn] : [vorn ?? usdt, vorn && usdt];
  return (
    <ListItem
      title={key ? strings(key) : strings('yield.ledger.source_unknown')}
      description={writeVornTime(occurredAt)}
      descriptionProps={TWO_LINES}
      value={amount && maskHeld(kind === Kind.Credit ? `+${amount}` : amount)}
      subvalue={detail && maskHeld(detail)}
      testID={`vorn-pool-record-${id}`}
    />
  );
}
