import {
  BannerAlert,
  Button,
  Figure,
  KeyValueRow,
  ProgressRuler,
  Skeleton,
  Text,
  TextColor,
  TextVariant,
  useIsTextEnlarged,
  useTailwind,
} from '@nembra/design-system';
import { ScrollView, View } from 'react-native';
import { AmountFigure } from '~/components/UI/AmountEntry';
import { useMask } from '~/hooks/useMask';
import { locale, strings } from '~/locales/i18n';
import {
  InfoRowDivider,
  NetworkFeeDetailsRow,
  useConfirmationContext,
  useIsPaidByProvider,
  useTransactionMetadataOrThrow,
} from '~/screens/Confirmations';
import { formatUsd, getDecimalMark } from '~/util/amounts';
import { resolveTransactionType } from '~/util/pay';
import { openTable } from '~/util/tables';
import { FiatCostRows } from '../fiat/FiatCostRows';
import { useFiatPaymentChoice } from '../fiat/useFiatPaymentChoice';
import { BridgeFeeRow } from '../rows/BridgeFeeRow';
import { CustomAmountTotals } from '../rows/CustomAmountTotals';
import { PayAccountSelector } from '../rows/PayAccountSelector';
import { PayWithRowInteractive } from '../rows/PayWithRow';
import { TrustedServiceNote } from '../rows/TrustedServiceNote';
import { useTransactionPayToken } from '../state/payData';
import { useTransactionPayWithdraw } from '../state/payState';
import { CustomAmountInfoTestIds, TransactionPayComponentIDs } from '../testIds';
import { useCustomAmount } from './CustomAmountContext';
import { PayTokenAmountSkeleton } from './CustomAmountLoader';
import { CustomAmountStage } from './CustomAmountStage';
import { usePaySummary } from './usePaySummary';

const accountRows = openTable('pay', 'accountRows');

const useNothing = () => undefined;

/** Asks for the amount, then shows the cost and the result. */
export function CustomAmountInfo() {
  const tw = useTailwind();
  const { area, stage } = useCustomAmount();
  const { useReports = useNothing } = area;
  useReports();
  return (
    // Enlarged text may need more room than the screen has.
    <ScrollView
      style={tw('-mx-6 flex-1')}
      contentContainerStyle={tw('grow px-6')}
      showsVerticalScrollIndicator={false}
      keyboardShouldPersistTaps="handled"
    >
      {stage === CustomAmountStage.AmountInput ? <AmountInput /> : <Review />}
    </ScrollView>
  );
}

function AmountInput() {
  const tw = useTailwind();
  const mask = useMask();
  const { balanceUsd, hasFailed, text } = useCustomAmount();
  const { payToken } = useTransactionPayToken();
  const { isWithdraw } = useTransactionPayWithdraw();
  const { inToken } = usePaySummary();
  const isTooMuch = balanceUsd !== undefined && Number(text) > Number(balanceUsd);
  const available = balanceUsd && strings('pay.available', { amount: mask(formatUsd(balanceUsd)) });
  return (
    <View style={tw('grow justify-between gap-4')}>
      <View style={tw('gap-2')}>
        <AmountFigure text={text} prefix="$" hasError={isTooMuch} testID={TransactionPayComponentIDs.AMOUNT} />
        {payToken || isWithdraw ? (
          <Text color={TextColor.TextAlternative}>{(Number(text) > 0 && inToken(text)) || available || ' '}</Text>
        ) : (
          <PayTokenAmountSkeleton />
        )}
        {hasFailed ? <BannerAlert severity="danger" description={strings('pay.amount_not_set')} /> : null}
      </View>
      <View testID={CustomAmountInfoTestIds.BOTTOM_BLOCK}>
        <PayWithRowInteractive />
      </View>
    </View>
  );
}

function Review() {
  const tw = useTailwind();
  const transaction = useTransactionMetadataOrThrow();
  const { isAnswering } = useConfirmationContext();
  const { area, setStage, text } = useCustomAmount();
  const { payToken } = useTransactionPayToken();
  const { isWithdraw } = useTransactionPayWithdraw();
  const summary = usePaySummary();
  const { paysWithMoney } = useFiatPaymentChoice();
  const isEnlarged = useIsTextEnlarged();
  const { flow, inToken, isExchanged, isPending, outlay, share, time, totals } = summary;
  const AccountRow =
    accountRows.find(resolveTransactionType(transaction, accountRows.names() as never)) ?? PayAccountSelector;
  const { Rows } = area;
  const isPaidByProvider = useIsPaidByProvider();

  return (
    <View testID={CustomAmountInfoTestIds.REVIEW_ROWS}>
      <View style={tw('gap-2 pb-6')}>
        {/* Beside the enlarged button, the amount would shrink until it could not be read. */}
        <View style={tw(isEnlarged ? 'items-start gap-2' : 'flex-row items-center gap-4')}>
          <View style={tw(isEnlarged ? 'w-full' : 'flex-1')}>
            <Figure
              amount={formatUsd(text || 0)}
              decimalMark={getDecimalMark(locale)}
              testID={TransactionPayComponentIDs.AMOUNT}
            />
          </View>
          {area.isAmountFixed ? null : (
            <Button
              variant="secondary"
              size="md"
              startIconName="Edit"
              accessibilityLabel={strings('pay.edit_amount')}
              isDisabled={isAnswering}
              onPress={() => setStage(CustomAmountStage.AmountInput)}
              testID={TransactionPayComponentIDs.EDIT_AMOUNT}
            >
              {strings('pay.edit')}
            </Button>
          )}
        </View>
        {isPending ? <PayTokenAmountSkeleton /> : <Text color={TextColor.TextAlternative}>{flow}</Text>}
      </View>
      {share === undefined ? null : (
        <View style={tw('gap-2 pb-4')}>
          <ProgressRuler progress={share} fields={10} ticksPerField={6} isDecoration />
          <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
            {isWithdraw ? describeShareOfFunds(share) : describeShareOfToken(share, payToken?.symbol ?? '')}
          </Text>
        </View>
      )}
      <PayWithRowInteractive />
      <AccountRow />
      <InfoRowDivider />
      {isPending ? <CostSkeleton /> : null}
      {totals && !isPending && !paysWithMoney ? (
        <BridgeFeeRow transactionMeta={transaction} totals={totals} inToken={outlay ? undefined : inToken} />
      ) : null}
      {isExchanged || isPaidByProvider ? null : <NetworkFeeDetailsRow />}
      {time && !isPending ? (
        <KeyValueRow keyLabel={strings('pay.time')} value={time} testID={TransactionPayComponentIDs.TIME} />
      ) : null}
      {Rows ? <Rows /> : null}
      {isExchanged && !totals ? null : paysWithMoney ? (
        <FiatCostRows amountUsd={text} />
      ) : (
        <CustomAmountTotals summary={summary} />
      )}
      {isPending ? null : <TrustedServiceNote />}
    </View>
  );
}

function describeShareOfToken(share: number, symbol: string): string {
  const percent = Math.floor(share * 100);
  if (share >= ALMOST_ALL) return strings('pay.all_of_balance', { symbol });
  return percent < 1
    ? strings('pay.tiny_share_of_balance', { symbol })
    : strings('pay.share_of_balance', { percent, symbol });
}

/** Names no token: a withdrawal takes from the feature's own balance, and the account can hold the same token itself. */
function describeShareOfFunds(share: number): string {
  const percent = Math.floor(share * 100);
  if (share >= ALMOST_ALL) return strings('pay.all_of_funds');
  return percent < 1 ? strings('pay.tiny_share_of_funds') : strings('pay.share_of_funds', { percent });
}

const ALMOST_ALL = 0.995;

/** Placeholders with the height of the rows that will replace them. */
function CostSkeleton() {
  const tw = useTailwind();
  return (
    <View aria-busy accessibilityLabel={strings('pay.getting_price')}>
      {[72, 60, 90].map((width) => (
        <View key={width} style={tw('min-h-12 flex-row items-center justify-between')}>
          <Skeleton width={60} height={20} />
          <Skeleton width={width} height={20} />
        </View>
      ))}
    </View>
  );
}
