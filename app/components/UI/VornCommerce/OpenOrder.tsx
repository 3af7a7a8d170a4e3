/*
 * Shows an order with its payment legs and offers the step that fits its state. The order and
 * `workflows` are reduced to one `stage` for the whole and one stage per leg; these decide
 * wording, tone, progress and what the main button does. No state is kept here: a press calls into
 * `workflows`, and later renders show what came of it. Once the order is cleared, `onCleared`
 * hands the parent the amount text to go on with.
 */
import {
  Button,
  ButtonSize,
  ButtonVariant,
  Icon,
  IconColor,
  IconSize,
  ProgressRuler,
  Text,
  TextColor,
  TextVariant,
  useIsTextEnlarged,
  useTailwind,
} from '@nembra/design-system';
import { getVornPaymentLegs, type VornOrder, type VornPaymentLeg } from '@nembra/vorn-protocol';
import { View } from 'react-native';
import { useVornFiat, VornTokenIcon } from '~/components/UI/VornProgramme';
import { strings } from '~/locales/i18n';
import { formatVornInputAmount, formatVornRawAmount } from '~/util/vorn';
import { getLegStage, getOrderStage, type LegStage, TONE_BY_STAGE } from './orderStage';
import { CopyRow, CopyText, ScopeMessage, StatusHeader, shorten, writeAmount } from './pieces';
import { VornCommerceSelectorsIDs as IDs } from './testIds';
import type { CommerceProps } from './types';
import { useMinutesLeft } from './useMinutesLeft';

type OpenOrderProps = CommerceProps & { order: VornOrder; onCleared(text: string): void };

/** An open order, which replaces the order form. */
export function OpenOrder({ config, isConnected, workflows, order, onCleared }: OpenOrderProps) {
  const tw = useTailwind();
  const toFiat = useVornFiat();
  const { action, isRefreshing, payingLeg } = workflows;
  const { usdtDecimals, vornDecimals } = config;
  const legs = getVornPaymentLegs(order, usdtDecimals);
  const stage = getOrderStage(order, workflows);
  // Parallel to `legs`: the same index in both arrays means the same leg.
  const stages = legs.map((leg) => getLegStage(leg, workflows));
  // The first open leg in the order of `legs`; undefined once none is open.
  const next = legs.find((_, index) => stages[index] === 'open');
  // Falls back to a plain USDT amount when `toFiat` gives no value.
  const toUsdt = (raw: bigint) =>
    toFiat(formatVornRawAmount(raw, usdtDecimals)) ?? `${writeAmount(raw, usdtDecimals)} USDT`;
  // Raw integer units. Amounts stay bigint up to the ruler, where `paid` is multiplied by 1000
  // before the division because bigint division drops fractions: 1n of 3n gives 333n, then 0.333.
  const total = BigInt(order.amountUsdt);
  // A leg at `sent` counts as much as one at `paid`, so it no longer shows as still to pay. Legs
  // worth 60n and 40n at `sent` and `open` give 60n paid and 40n to pay.
  const paid = legs.reduce(
    (sum, leg, index) => (['sent', 'paid'].includes(stages[index]!) ? sum + BigInt(leg.valueUsdtRaw) : sum),
    0n,
  );
  // In these stages the legs get their deadlines; the ruler also stays for `booking` and
  // `opening`.
  const isOpen = stage === 'unpaid' || stage === 'partly_paid' || stage === 'paying';
  const write = ({ amountRaw, decimals, symbol }: VornPaymentLeg) => `${writeAmount(amountRaw, decimals)} ${symbol}`;

  // Turns a rejection into false, so that the parent is told only after the settlement has been
  // cleared.
  const clear = async (amountText: string) => {
    const isCleared = await workflows.clearSettlement().then(
      () => true,
      () => false,
    );
    if (isCleared) onCleared(amountText);
  };
  // The last line serves the stages not named before it, such as `expired` or `refused`, and hands
  // back the order's amount to start from. After `done` the text is empty instead.
  const press = () => {
    if (stage === 'done') return clear('');
    if (stage === 'unpaid') return workflows.payOrder();
    if (stage === 'partly_paid') return workflows.resumeOrder(order.id);
    // A press in these stages asks for a refresh, not for another payment.
    if (stage === 'booking' || stage === 'opening' || stage === 'paying') return workflows.refresh();
    return clear(formatVornInputAmount(order.amountUsdt, usdtDecimals));
  };
  // The whole table is built on each render before one entry is picked, so `next` needs its guard
  // whatever the stage. Keep an entry for each stage, or the button has no text.
  const label = {
    unpaid:
      legs.length > 1
        ? strings('ecosystem.order.buy_in_two')
        : strings('ecosystem.order.pay', { amount: next ? write(next) : '' }),
    partly_paid: strings('ecosystem.order.pay', { amount: next ? write(next) : '' }),
    paying: strings('ecosystem.check'),
    booking: strings('ecosystem.check'),
    opening: strings('ecosystem.check'),
    done: strings('ecosystem.order.again'),
    expired: strings('ecosystem.start_again'),
    cancelled: strings('ecosystem.start_again'),
    refunded: strings('ecosystem.start_again'),
    ended_paid: strings('ecosystem.order.set_aside'),
    refused: strings('ecosystem.order.set_aside'),
  }[stage];
  // At `paying` without a `payingLeg` the button stays usable, so that the user can check the
  // state.
  const isBusy = action !== undefined || (stage === 'paying' && payingLeg !== undefined);

  // A leg's hash comes from the leg first, then from `orderPayments`, keyed by the asset id in
  // upper case. Its deadline falls back to the order's and is left out once the order is no longer
  // open.
  return (
    <View style={tw('gap-4')}>
      <StatusHeader
        title={strings('ecosystem.order.title', { amount: writeAmount(order.vornAmount, vornDecimals) })}
        status={order.status}
        words={strings(`ecosystem.order.status.${stage}`)}
        tone={TONE_BY_STAGE[stage]}
        isSyncing={isRefreshing}
      />
      {isOpen || stage === 'booking' || stage === 'opening' ? (
        <View style={tw('gap-2')}>
          <ProgressRuler
            progress={Number((paid * 1000n) / total) / 1000}
            accessibilityLabel={strings('ecosystem.order.progress')}
            accessibilityValueText={strings('ecosystem.order.paid', { amount: toUsdt(paid) })}
          />
          <View style={tw('flex-row flex-wrap justify-between gap-x-4')}>
            <Text variant={TextVariant.BodySm}>{strings('ecosystem.order.paid', { amount: toUsdt(paid) })}</Text>
            {paid < total ? (
              <Text variant={TextVariant.BodySm}>
                {strings('ecosystem.order.to_pay', { amount: toUsdt(total - paid) })}
              </Text>
            ) : null}
          </View>
        </View>
      ) : null}
      <View testID="vorn-open-order-payment-legs">
        {legs.map((leg, index) => (
          <LegRow
            key={leg.assetId}
            leg={leg}
            amount={write(leg)}
            detail={strings('ecosystem.order.leg', {
              position: index + 1,
              count: legs.length,
              value: toUsdt(BigInt(leg.valueUsdtRaw)),
            })}
            stage={stages[index]!}
            txHash={leg.txHash ?? workflows.orderPayments[leg.assetId.toUpperCase()]?.txHash}
            expiresAt={isOpen ? (leg.expiresAt ?? order.expiresAt) : undefined}
          />
        ))}
      </View>
      <CopyRow label={strings('ecosystem.order.id')} text={order.id} />
      <Text testID={IDs.ORDER_NEXT}>{strings(`ecosystem.order.next.${stage}`)}</Text>
      {stage === 'refused' ? null : <ScopeMessage workflows={workflows} scope="order" />}
      <Button
        size={ButtonSize.Lg}
        isFullWidth
        isLoading={isBusy}
        isDisabled={!isConnected}
        onPress={press}
        testID={IDs.ORDER_BUTTON}
      >
        {label}
      </Button>
      {stage === 'unpaid' ? (
        <Button
          size={ButtonSize.Lg}
          variant={ButtonVariant.Tertiary}
          isFullWidth
          isDisabled={isBusy || !isConnected}
          onPress={workflows.cancelOrder}
          testID={IDs.ORDER_CANCEL}
        >
          {strings('ecosystem.order.cancel')}
        </Button>
      ) : null}
    </View>
  );
}

type LegRowProps = {
  leg: VornPaymentLeg;
  amount: string;
  detail: string;
  stage: LegStage;
  txHash?: string;
  expiresAt?: string;
};

function LegRow({ leg, amount, detail, stage, txHash, expiresAt }: LegRowProps) {
  const tw = useTailwind();
  // A hash takes the place of the countdown, so no deadline is passed once there is one.
  const minutes = useMinutesLeft(txHash ? undefined : expiresAt);
  const isPaid = stage === 'paid';
  const isEnlarged = useIsTextEnlarged();
  // Built once and placed in one of two spots: beside the amount, or below it when enlarged text
  // needs the width.
  const state = (
    <View style={tw(isEnlarged ? 'items-start' : 'items-end')}>
      <View style={tw('flex-row items-center gap-1')}>
        {isPaid ? <Icon name="Check" size={IconSize.Sm} color={IconColor.SuccessDefault} /> : null}
        <Text color={isPaid ? TextColor.SuccessDefault : TextColor.TextDefault}>
          {strings(`ecosystem.order.leg_status.${stage}`)}
        </Text>
      </View>
      {txHash ? (
        <View style={tw('flex-row items-center')}>
          <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
            {shorten(txHash)}
          </Text>
          <CopyText label={strings('ecosystem.hash')} text={txHash} />
        </View>
      ) : minutes === undefined ? null : (
        <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
          {strings(minutes === 1 ? 'ecosystem.minute_left' : 'ecosystem.minutes_left', { count: minutes })}
        </Text>
      )}
    </View>
  );
  return (
    <View style={tw('min-h-18 flex-row items-center gap-3 py-2')}>
      <VornTokenIcon symbol={leg.symbol} size="lg" />
      <View style={tw('flex-1')}>
        <Text>{amount}</Text>
        <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
          {detail}
        </Text>
        {isEnlarged ? state : null}
      </View>
      {isEnlarged ? null : state}
    </View>
  );
}
