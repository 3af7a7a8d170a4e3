import { FontFamily, FontWeight, Text, TextColor, TextVariant, useTailwind } from '@nembra/design-system';
import { type Hex, toFormattedAddress } from '@nembra/primitives';
import type { ValueEntry, ValueTree } from '@nembra/signature-controller';
import { View } from 'react-native';
import { strings } from '~/locales/i18n';
import { Name } from '../names/Name';
import { InfoRow, InfoRowVariant } from '../rows/InfoRow';
import { InPortions } from '../rows/InPortions';
import { LongText } from '../signatures/LongText';
import { toVisibleText } from '../signatures/toVisibleText';
import { formatUTCDateFromUnixTimestamp, NONE_DATE_VALUE } from './formatUTCDate';
import { InfoDate } from './InfoDate';
import { TokenValue } from './TokenValue';

type Context = {
  chainId: Hex;
  depth?: number;
  primaryType: string;
  tokenDecimals?: number;
  /** False for a message with many fields: looking up a thousand names would freeze the screen for seconds. */
  hasNames?: boolean;
};

/** The fields of typed data, in their original order. */
export function DataTree({ data, ...context }: Context & { data: ValueTree }) {
  const fields = Object.entries(data).map(([label, { type, value }], position) => ({ label, type, value, position }));
  return (
    <InPortions>
      {fields.map(({ position, ...field }) => (
        <TypedDataField key={`${field.label}-${position}`} {...context} {...field} />
      ))}
    </InPortions>
  );
}

// The meaning of these field names is only certain in the types that define them.
const KNOWN_TYPES =
  /^(Permit|PermitSingle|PermitBatch|Permit(Batch)?(Witness)?TransferFrom|(Transfer|Receive)WithAuthorization|OrderComponents|BulkOrder)$/;
const AMOUNTS: readonly string[] = ['value', 'amount', 'startAmount', 'endAmount'];
const DATES: readonly string[] = [
  ...['deadline', 'expiry', 'expiration', 'sigDeadline'],
  ...['validAfter', 'validBefore', 'startTime', 'endTime'],
];

/** Fields nested deeper are not indented further, or they would have no room. */
const MOST_INDENTS = 5;
const LONGEST_BESIDE_LABEL = 28;

export function TypedDataField({ label: name, type, value, ...context }: Context & ValueEntry & { label: string }) {
  const { depth = 0, primaryType, tokenDecimals, hasNames = true } = context;
  const label = toVisibleText(name);
  const row = { label, rowVariant: InfoRowVariant.Small };
  if (value === undefined || typeof value === 'boolean') {
    return <InfoRow {...row}>{strings(`confirm.typed_data.${value ?? 'nothing'}`)}</InfoRow>;
  }
  if (typeof value === 'object') {
    if (Object.keys(value).length === 0) return <InfoRow {...row}>{strings('confirm.typed_data.nothing')}</InfoRow>;
    return (
      <Branch label={label} isIndented={depth < MOST_INDENTS}>
        <DataTree {...context} data={value} depth={depth + 1} />
      </Branch>
    );
  }
  if (type === 'address') {
    if (!hasNames) return <PlainValue {...row} value={toFormattedAddress(value)} />;
    return (
      <InfoRow {...row}>
        <Name address={value} />
      </InfoRow>
    );
  }
  if (type.includes('int') && KNOWN_TYPES.test(primaryType)) {
    if (AMOUNTS.includes(name)) {
      if (tokenDecimals !== undefined) return <TokenValue label={label} value={value} decimals={tokenDecimals} />;
      return <PlainValue {...row} value={value} warning={strings('confirm.typed_data.smallest_unit')} />;
    }
    if (DATES.includes(name) && formatUTCDateFromUnixTimestamp(value) !== value) {
      return (
        <InfoRow {...row}>
          {Number(value) === NONE_DATE_VALUE ? (
            strings('confirm.typed_data.nothing')
          ) : (
            <InfoDate unixTimestamp={value} />
          )}
        </InfoRow>
      );
    }
  }
  return <PlainValue {...row} value={toVisibleText(value)} isText={type === 'string'} />;
}

function Branch({ label, isIndented, children }: { label: string; isIndented: boolean; children: React.ReactNode }) {
  const tw = useTailwind();
  return (
    <View>
      <Text variant={TextVariant.BodySm} fontWeight={FontWeight.Medium} twClassName="pt-2">
        {label}
      </Text>
      <View style={isIndented ? tw('border-l border-muted pl-3') : undefined}>{children}</View>
    </View>
  );
}

type PlainValueProps = { label: string; rowVariant: InfoRowVariant; value: string; isText?: boolean; warning?: string };

/** A value is always shown in full, because nothing that is signed may be hidden. */
function PlainValue({ value, isText, warning, ...row }: PlainValueProps) {
  const isLong = value.length > LONGEST_BESIDE_LABEL || value.includes('\n');
  return (
    <InfoRow
      {...row}
      valueOnNewLine={isLong}
      detail={
        warning ? (
          <Text variant={TextVariant.BodySm} color={TextColor.WarningDefault}>
            {warning}
          </Text>
        ) : undefined
      }
    >
      <LongText
        variant={TextVariant.BodySm}
        fontFamily={isText ? undefined : FontFamily.Mono}
        twClassName={isLong ? undefined : 'shrink text-right'}
      >
        {value}
      </LongText>
    </InfoRow>
  );
}
