import { ButtonIcon, IconColor, KeyValueRow, Text, TextColor, TextVariant, useTailwind } from '@nembra/design-system';
import { type TransactionMeta, TransactionType } from '@nembra/transaction-controller';
import type { TransactionPayTotals } from '@nembra/transaction-pay-controller';
import { BigNumber } from 'bignumber.js';
import { View } from 'react-native';
import { strings, type TextKey } from '~/locales/i18n';
import { ConfirmationSheet, InfoRow, InfoValue, useConfirmationContext } from '~/screens/Confirmations';
import { formatUsd } from '~/util/amounts';
import { resolveTransactionType } from '~/util/pay';
import { useIsTransactionSubsidized } from '../state/useIsTransactionSubsidized';
import { TransactionPayComponentIDs } from '../testIds';
import { PaidByLabel } from './PaidByLabel';

const EXPLANATIONS: { readonly [Type in TransactionType]?: TextKey } = {
  [TransactionType.kusdConversion]: 'pay.fees_of_deposit',
  [TransactionType.moneyAccountDeposit]: 'pay.fees_of_deposit',
  [TransactionType.moneyAccountWithdraw]: 'pay.fees_of_withdrawal',
  [TransactionType.perpsDeposit]: 'pay.fees_of_deposit',
  [TransactionType.perpsDepositAndOrder]: 'pay.fees_of_deposit',
  [TransactionType.perpsWithdraw]: 'pay.fees_of_withdrawal',
  [TransactionType.predictDeposit]: 'pay.fees_of_deposit',
  [TransactionType.predictDepositAndOrder]: 'pay.fees_of_deposit',
  [TransactionType.predictWithdraw]: 'pay.fees_of_withdrawal',
};

type FeeProps = { transactionMeta: TransactionMeta; totals: TransactionPayTotals };

/** The fees of the payment, in addition to the amount that arrives. */
export function BridgeFeeRow({
  transactionMeta,
  totals,
  inToken,
}: FeeProps & { inToken?: (usd: BigNumber) => string | undefined }) {
  const { network, provider, all } = sumFees(totals);
  const isPaid = useIsTransactionSubsidized() && all.isZero();
  return (
    <InfoRow
      label={strings('pay.fees')}
      labelChildren={<Tooltip transactionMeta={transactionMeta} totals={totals} />}
      detail={
        isPaid ? null : (
          <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
            {strings('pay.fee_parts', { network: formatUsd(network), provider: formatUsd(provider) })}
          </Text>
        )
      }
      testID={TransactionPayComponentIDs.FEES}
    >
      {isPaid ? <PaidByLabel /> : <InfoValue primary={formatUsd(all)} secondary={inToken?.(all)} />}
    </InfoRow>
  );
}

/** Explains the fees, for transaction types that have an explanation. */
export function Tooltip({ transactionMeta, totals }: FeeProps) {
  const type = resolveTransactionType(transactionMeta, Object.keys(EXPLANATIONS) as TransactionType[]);
  const message = type && EXPLANATIONS[type];
  return message ? <FeesTooltip message={strings(message)} totals={totals} /> : null;
}

function FeesTooltip({ message, totals }: { message: string; totals: TransactionPayTotals }) {
  const { showSheet } = useConfirmationContext();
  return (
    <ButtonIcon
      iconName="Info"
      size="sm"
      iconProps={{ color: IconColor.IconAlternative }}
      accessibilityLabel={strings('pay.explain_fees')}
      onPress={() => showSheet(<FeesSheet message={message} totals={totals} />)}
    />
  );
}

function FeesSheet({ message, totals }: { message: string; totals: TransactionPayTotals }) {
  const tw = useTailwind();
  const { network, provider, own } = sumFees(totals);
  return (
    <ConfirmationSheet title={strings('pay.fees')}>
      <View style={tw('gap-4')}>
        <Text color={TextColor.TextAlternative}>{message}</Text>
        <View>
          <KeyValueRow keyLabel={strings('pay.network_fee')} value={formatUsd(network)} />
          <KeyValueRow keyLabel={strings('pay.provider_fee')} value={formatUsd(provider.minus(own))} />
          <KeyValueRow keyLabel={strings('pay.own_fee')} value={formatUsd(own)} />
        </View>
      </View>
    </ConfirmationSheet>
  );
}

/** The provider's fee includes the wallet's own. The row shows them together, apart from the network fees. */
function sumFees({ fees }: TransactionPayTotals) {
  // Uses the highest possible network fee, like the total, so that the figures add up and the user never pays more.
  const network = BigNumber.sum(fees.sourceNetwork.max.usd, fees.targetNetwork.usd);
  const own = new BigNumber(fees.nembra.usd);
  const provider = own.plus(fees.provider.usd);
  return { network, own, provider, all: network.plus(provider) };
}
