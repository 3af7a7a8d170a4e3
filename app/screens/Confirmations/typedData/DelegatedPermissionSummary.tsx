import { Text, TextColor, TextVariant } from '@nembra/design-system';
import { type Hex, MAX_UINT256 } from '@nembra/primitives';
import { type DecodedPermission, formatPermissionPeriodDuration } from '@nembra/vantro-permissions-controller';
import { strings } from '~/locales/i18n';
import { AlertRow } from '../alerts/AlertRow';
import { RowAlertKey } from '../alerts/types';
import { Name } from '../names/Name';
import { InfoRow } from '../rows/InfoRow';
import { InfoRowDivider, InfoSection } from '../rows/InfoSection';
import { ConfirmationRowComponentIDs } from '../testIds';
import { TokenContractRow } from '../tokens/TokenContractRow';
import { NativeAmountDisplay, TokenAmountDisplay } from './AmountDisplays';
import { describeEnd } from './describeEnd';

const SECONDS_A_DAY = 86_400n;

/** Who may take what, how much and until when, without a further signature. */
export function DelegatedPermissionSummary({ permission: decoded }: { permission: DecodedPermission }) {
  const { expiry, permission, rules, to } = decoded;
  const { data, type } = permission;
  const isRevocation = type === 'token-approval-revocation';
  const addressesOf = (kind: string) =>
    rules.flatMap((rule) => (rule.type === kind && 'addresses' in rule.data ? rule.data.addresses : []));
  return (
    <InfoSection testID={ConfirmationRowComponentIDs.APPROVAL}>
      <Amounts data={data} />
      <TokenContractRow address={data.tokenAddress} />
      <AlertRow field={RowAlertKey.Spender} label={strings('confirm.label.spender')}>
        <Name address={to} />
      </AlertRow>
      <Addresses label={strings('confirm.delegation.only_to')} addresses={addressesOf('payee')} />
      <Addresses label={strings('confirm.delegation.only_through')} addresses={addressesOf('redeemer')} />
      {data.startTime === undefined ? null : (
        <InfoRow label={strings('confirm.delegation.begins')}>{describeEnd(String(data.startTime))}</InfoRow>
      )}
      <InfoRow label={strings('confirm.approval.ends')}>
        {describeEnd(expiry === null ? undefined : String(expiry))}
      </InfoRow>
      <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative} twClassName="pb-2">
        {strings(isRevocation ? 'confirm.delegation.revocation' : 'confirm.approval.explanation')}
      </Text>
      <InfoRowDivider />
    </InfoSection>
  );
}

function Amounts({ data }: { data: DecodedPermission['permission']['data'] }) {
  const { allowanceAmount, amountPerSecond, initialAmount, maxAmount, periodAmount, periodDuration, tokenAddress } =
    data;
  const rows = [
    { label: strings('confirm.approval.may_take'), amount: toAmount(allowanceAmount ?? periodAmount) },
    { label: strings('confirm.delegation.at_once'), amount: toAmount(initialAmount) },
    { label: strings('confirm.delegation.more_each_day'), amount: toAmount(amountPerSecond, SECONDS_A_DAY) },
    { label: strings('confirm.delegation.in_all'), amount: toAmount(maxAmount) },
  ];
  return (
    <>
      {rows.map(({ label, amount }) =>
        amount === undefined ? null : (
          <InfoRow key={label} label={label}>
            {amount >= MAX_UINT256 ? (
              strings('confirm.delegation.no_limit')
            ) : tokenAddress ? (
              <TokenAmountDisplay tokenAddress={tokenAddress} amount={amount} />
            ) : (
              <NativeAmountDisplay amount={amount} />
            )}
          </InfoRow>
        ),
      )}
      {periodDuration === undefined ? null : (
        <InfoRow label={strings('confirm.delegation.how_often')}>{describePeriod(periodDuration)}</InfoRow>
      )}
    </>
  );
}

const toAmount = (amount: Hex | undefined, times = 1n) => (amount === undefined ? undefined : BigInt(amount) * times);

function describePeriod(duration: number): string {
  const { key, args: [seconds] = [] } = formatPermissionPeriodDuration(duration);
  return strings(`confirm.delegation.${key}` as 'confirm.delegation.confirmFieldPeriodDurationSeconds', {
    seconds: String(seconds),
  });
}

function Addresses({ label, addresses }: { label: string; addresses: Hex[] }) {
  return addresses.map((address, position) => (
    <InfoRow key={address} label={position === 0 ? label : undefined}>
      <Name address={address} />
    </InfoRow>
  ));
}
