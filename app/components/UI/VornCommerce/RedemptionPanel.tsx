import {
  BannerAlert,
  BannerAlertSeverity,
  Button,
  ButtonSize,
  ButtonVariant,
  Figure,
  HelpText,
  KeyValueRow,
  Text,
  TextColor,
  TextVariant,
  useTailwind,
} from '@nembra/design-system';
import { getVornSettlementSymbol, isFinalVornStatus, type VornRedemptionOrder } from '@nembra/vorn-protocol';
import { Fragment, type ReactNode, useCallback, useState } from 'react';
import { View } from 'react-native';
import { useVornFiat, VornPageFooter } from '~/components/UI/VornProgramme';
import { strings } from '~/locales/i18n';
import { formatVornInputAmount } from '~/util/vorn';
import { AmountField } from './AmountField';
import { EntryProblem } from './EntryProblem';
import { CopyRow, ScopeMessage, StatusHeader, writeAmount } from './pieces';
import { getRedemptionPreviewRaw, UNKNOWN_AMOUNT } from './previews';
import { QuoteTime } from './QuoteTime';
import { readVornEntry } from './readVornEntry';
import { getRedemptionStage, getRedemptionTone } from './redemptionStage';
import { VornCommerceSelectorsIDs as IDs } from './testIds';
import type { CommerceProps } from './types';
import { useClearPaidOut } from './useClearPaidOut';
import { useIsOver } from './useIsOver';

type RedemptionPanelProps = CommerceProps & {
  /** Requests the quote and pays in one step, and resets the form once the USDT has arrived. */
  isSwapOnly?: boolean;
  /** Shown between the paid and the received token. */
  directionSwitch?: ReactNode;
};

/** Redeems VORN for USDT. */
export function RedemptionPanel(props: RedemptionPanelProps) {
  const { isSwapOnly = false, workflows, config } = props;
  const [text, setText] = useState('');
  const [arrived, setArrived] = useState<string>();
  const tellArrival = useCallback((netUsdt: string) => {
    setText('');
    setArrived(netUsdt);
  }, []);
  useClearPaidOut({ workflows, isEnabled: isSwapOnly, text, onCleared: tellArrival });
  const { redemption } = workflows;
  if (redemption) return <OpenRedemption {...props} redemption={redemption} onCleared={setText} />;
  const change = (typed: string) => {
    setText(typed);
    setArrived(undefined);
  };
  const amount = arrived && `${writeAmount(arrived, config.usdtDecimals)} ${getVornSettlementSymbol(config.chainId)}`;
  return <RedemptionForm {...props} text={text} onChange={change} arrived={amount} />;
}

type RedemptionFormProps = RedemptionPanelProps & {
  text: string;
  onChange(text: string): void;
  /** Amount that the last redemption paid out. */
  arrived?: string;
};

function RedemptionForm({
  config,
  isConnected,
  workflows,
  balances,
  isSwapOnly,
  directionSwitch,
  text: typed,
  onChange,
  arrived,
}: RedemptionFormProps) {
  const tw = useTailwind();
  const toFiat = useVornFiat();
  const Foot = getFoot(isSwapOnly);
  const { redemptionQuote, redemptionLockedAmount, action } = workflows;
  const { vornDecimals, usdtDecimals, vornToken, chainId, settings } = config;
  // A signed request fixes this amount until its result is known.
  const text = redemptionLockedAmount ? formatVornInputAmount(redemptionLockedAmount, vornDecimals) : typed;
  const balance = balances?.[vornToken.toLowerCase()];
  const { raw, problem } = readVornEntry(text, vornDecimals, { most: balance });
  const quote = redemptionQuote && redemptionQuote.vornAmount === String(raw) ? redemptionQuote : undefined;
  const isOver = useIsOver(quote && Date.parse(quote.expiresAt));
  const isReady = redemptionLockedAmount !== undefined || (quote !== undefined && !isOver);
  const received = getRedemptionPreviewRaw(text, config, quote);
  const receivedText = received === undefined ? UNKNOWN_AMOUNT : writeAmount(received, usdtDecimals);
  const symbol = getVornSettlementSymbol(chainId);
  const isBusy = action === 'quote-redemption' || action === 'pay-redemption';

  const press = () => {
    if (isReady) return workflows.payRedemption();
    // Without a visible price the user has not agreed to anything, so request a quote first.
    const isPriced = isSwapOnly && received !== undefined;
    return isPriced ? workflows.payRedemption(text, received) : workflows.quoteRedemption(text);
  };
  return (
    <View style={tw('gap-4')}>
      <AmountField
        label={strings('ecosystem.redeem.amount')}
        text={text}
        onChange={onChange}
        symbol="VORN"
        secondary={toFiat(worthOf(text, config.vornPriceUsdt))}
        balance={
          balance === undefined
            ? undefined
            : strings('ecosystem.balance', { amount: `${writeAmount(balance, vornDecimals)} VORN` })
        }
        isDisabled={isBusy || redemptionLockedAmount !== undefined}
        testID={IDs.REDEMPTION_AMOUNT}
      />
      {problem ? <EntryProblem problem={problem} symbol="VORN" decimals={vornDecimals} /> : null}
      {directionSwitch}
      <View>
        <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
          {strings(quote ? 'ecosystem.receive' : 'ecosystem.redeem.about')}
        </Text>
        {isSwapOnly ? (
          <Figure
            amount={receivedText}
            unit={symbol}
            color={received === undefined ? TextColor.TextMuted : TextColor.TextDefault}
            testID={IDs.REDEMPTION_RECEIVED}
          />
        ) : (
          <Text variant={TextVariant.HeadingMd} testID={IDs.REDEMPTION_RECEIVED}>
            {`${receivedText} ${symbol}`}
          </Text>
        )}
      </View>
      {quote ? (
        <View>
          <KeyValueRow
            keyLabel={strings('ecosystem.redeem.before_fee')}
            value={`${writeAmount(quote.grossUsdt, usdtDecimals)} ${symbol}`}
          />
          <KeyValueRow
            keyLabel={strings('ecosystem.redeem.fee')}
            value={`${writeAmount(quote.feeUsdt, usdtDecimals)} ${symbol}`}
          />
          {isOver || isBusy ? null : <QuoteTime quote={quote} />}
        </View>
      ) : null}
      {redemptionLockedAmount ? <Text>{strings('ecosystem.redeem.signed')}</Text> : null}
      {settings.redemptionsEnabled ? null : <HelpText>{strings('vorn.error.paused')}</HelpText>}
      <Foot>
        {arrived ? (
          <BannerAlert
            severity={BannerAlertSeverity.Success}
            description={strings('ecosystem.redeem.arrived', { amount: arrived })}
            testID={IDs.REDEMPTION_NEXT}
          />
        ) : null}
        <ScopeMessage workflows={workflows} scope="redemption" />
        <Button
          size={ButtonSize.Lg}
          isFullWidth
          isLoading={isBusy}
          isDisabled={
            !isConnected ||
            !settings.redemptionsEnabled ||
            raw === undefined ||
            Boolean(problem) ||
            (action !== undefined && !isBusy)
          }
          onPress={press}
          testID={IDs.REDEMPTION_BUTTON}
        >
          {isReady || isSwapOnly
            ? strings('ecosystem.redeem.submit', {
                amount: `${text ? writeAmount(raw ?? 0n, vornDecimals) : ''} VORN`.trim(),
              })
            : strings('ecosystem.redeem.quote')}
        </Button>
        {redemptionLockedAmount ? (
          <Button
            size={ButtonSize.Lg}
            variant={ButtonVariant.Tertiary}
            isFullWidth
            isDisabled={action !== undefined || !isConnected}
            onPress={() => workflows.clearSettlement('redemption').catch(() => undefined)}
            testID={IDs.REDEMPTION_CLEAR}
          >
            {strings('ecosystem.redeem.give_up')}
          </Button>
        ) : null}
      </Foot>
    </View>
  );
}

type OpenRedemptionProps = RedemptionPanelProps & { redemption: VornRedemptionOrder; onCleared(text: string): void };

/** An open redemption, which replaces the redemption form. */
function OpenRedemption({ config, isConnected, isSwapOnly, workflows, redemption, onCleared }: OpenRedemptionProps) {
  const tw = useTailwind();
  const Foot = getFoot(isSwapOnly);
  const { redemptionPaymentTxHash, action, isRefreshing } = workflows;
  const stage = getRedemptionStage(redemption, workflows);
  const isEnded = isFinalVornStatus(redemption.status);
  const vorn = `${writeAmount(redemption.vornAmount, config.vornDecimals)} VORN`;
  const usdt = `${writeAmount(redemption.netUsdt, config.usdtDecimals)} ${getVornSettlementSymbol(config.chainId)}`;
  const depositHash = redemption.depositTxHash ?? redemptionPaymentTxHash;
  const clear = async (text: string) => {
    const isCleared = await workflows.clearSettlement('redemption').catch(() => false);
    if (isCleared) onCleared(text);
  };
  const press = () => {
    if (stage === 'unpaid') return workflows.payRedemption();
    if (stage === 'paying' || stage === 'sent' || stage === 'late') return workflows.refresh();
    if ((stage === 'refused' || stage === 'checked') && !isEnded) return workflows.refresh();
    const isOver = stage === 'done' || stage === 'paid_out';
    return clear(isOver ? '' : formatVornInputAmount(redemption.vornAmount, config.vornDecimals));
  };
  const label = {
    unpaid: strings('ecosystem.redeem.send', { amount: vorn }),
    paying: strings('ecosystem.check'),
    sent: strings('ecosystem.check'),
    late: strings('ecosystem.check'),
    checked: strings(isEnded ? 'ecosystem.start_again' : 'ecosystem.check'),
    refused: strings(isEnded ? 'ecosystem.start_again' : 'ecosystem.check'),
    paid_out: strings('ecosystem.redeem.again'),
    done: strings('ecosystem.redeem.again'),
    expired: strings('ecosystem.start_again'),
    refunded: strings('ecosystem.start_again'),
    review: strings('ecosystem.start_again'),
  }[stage];
  return (
    <View style={tw('gap-4')}>
      <StatusHeader
        title={strings('ecosystem.redeem.title_open', { amount: vorn })}
        status={redemption.status}
        words={strings(`ecosystem.redeem.status.${stage}`)}
        tone={getRedemptionTone(stage, redemption)}
        isSyncing={isRefreshing}
        isPart
      />
      <KeyValueRow keyLabel={strings('ecosystem.receive')} value={usdt} />
      {depositHash ? <CopyRow label={strings('ecosystem.redeem.deposit')} text={depositHash} /> : null}
      {redemption.payoutTxHash ? (
        <CopyRow label={strings('ecosystem.redeem.payout')} text={redemption.payoutTxHash} />
      ) : null}
      {redemption.refundTxHash ? (
        <CopyRow label={strings('ecosystem.redeem.refund')} text={redemption.refundTxHash} />
      ) : null}
      <Text testID={IDs.REDEMPTION_NEXT}>{strings(`ecosystem.redeem.next.${stage}`, { amount: usdt })}</Text>
      <Foot>
        {stage === 'refused' ? null : <ScopeMessage workflows={workflows} scope="redemption" />}
        <Button
          size={ButtonSize.Lg}
          isFullWidth
          isLoading={action !== undefined}
          isDisabled={!isConnected}
          onPress={press}
          testID={IDs.REDEMPTION_BUTTON}
        >
          {label}
        </Button>
        {stage === 'unpaid' ? (
          <Button
            size={ButtonSize.Lg}
            variant={ButtonVariant.Tertiary}
            isFullWidth
            isDisabled={action !== undefined || !isConnected}
            onPress={() => clear(formatVornInputAmount(redemption.vornAmount, config.vornDecimals))}
            testID={IDs.REDEMPTION_CLEAR}
          >
            {strings('ecosystem.redeem.give_up')}
          </Button>
        ) : null}
      </Foot>
    </View>
  );
}

/** On its own page the button is fixed at the bottom. Elsewhere it is in the content, because other forms follow. */
const getFoot = (isSwapOnly = false) => (isSwapOnly ? VornPageFooter : Fragment);

function worthOf(text: string, price: string | undefined): string | undefined {
  const amount = Number(text);
  return price && amount > 0 ? String(amount * Number(price)) : undefined;
}
