import { ButtonIcon, FontWeight, Skeleton, Text, TextColor, TextVariant, useTailwind } from '@nembra/design-system';
import type { OrderPreview } from '@nembra/predict-controller';
import { getIntlNumberFormatter } from '@nembra/primitives';
import { View } from 'react-native';
import { TitledSheet } from '~/component-library/components/BottomSheets/TitledSheet';
import { locale, strings } from '~/locales/i18n';
import { inDollars } from './inDollars';
import { PredictBuyPreviewSelectorsIDs as ids } from './testIds';
import { useBetPoints } from './useBetPoints';

type SummaryProps = {
  disabled: boolean;
  /** The stake with all costs, in dollars. Undefined while it is unknown. */
  total: number | undefined;
  fees: number;
  /** The part of the fees that earns points. */
  rewardsFeeAmountUsd: number;
  handleFeesInfoPress: () => void;
};

/** The total cost of the bet, and the points that it earns. */
export function FeeSummaryRow({ rewardsFeeAmountUsd, ...costs }: SummaryProps) {
  const points = useBetPoints(rewardsFeeAmountUsd);
  return (
    <View>
      <Costs {...costs} />
      {points ? (
        <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative} testID={ids.POINTS}>
          {strings('predict.order.points', { points: getIntlNumberFormatter(locale).format(points) })}
        </Text>
      ) : null}
    </View>
  );
}

function Costs({ disabled, total, fees, handleFeesInfoPress }: Omit<SummaryProps, 'rewardsFeeAmountUsd'>) {
  const tw = useTailwind();
  return (
    <View style={tw('min-h-12 flex-row items-center justify-between gap-3')}>
      <View style={tw('flex-row items-center gap-1')}>
        <Text color={TextColor.TextAlternative}>{strings('predict.order.total')}</Text>
        <ButtonIcon
          iconName="Info"
          size="sm"
          isDisabled={disabled || total === undefined}
          accessibilityLabel={strings('predict.fees.title')}
          onPress={handleFeesInfoPress}
          testID={ids.FEES_BUTTON}
        />
      </View>
      {total === undefined ? (
        <Skeleton width={120} height={20} />
      ) : (
        <View style={tw('shrink flex-row flex-wrap items-baseline justify-end gap-x-2')}>
          {fees > 0 ? (
            <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
              {strings('predict.order.with_fees', { amount: inDollars(fees) })}
            </Text>
          ) : null}
          <Text fontWeight={FontWeight.Medium} testID={ids.TOTAL}>
            {inDollars(total)}
          </Text>
        </View>
      )}
    </View>
  );
}

type FeeRowProps = { title: string; description: string; amount: string };

function FeeRow({ title, description, amount }: FeeRowProps) {
  const tw = useTailwind();
  return (
    <View style={tw('flex-row items-start gap-4 border-b border-muted py-3')}>
      <View style={tw('flex-1')}>
        <Text>{title}</Text>
        <Text variant={TextVariant.BodyXs} color={TextColor.TextAlternative}>
          {description}
        </Text>
      </View>
      <Text>{amount}</Text>
    </View>
  );
}

type BreakdownProps = {
  preview: OrderPreview;
  /** The costs of paying with another token, in dollars. */
  paymentCosts: number;
  onClose: () => void;
};

/** Lists the fees of the bet by recipient. */
export function PredictFeeBreakdownSheet({ preview, paymentCosts, onClose }: BreakdownProps) {
  const { nembraFee = 0, providerFee = 0, marketFee = 0 } = preview.fees ?? {};
  const rows = [
    { key: 'nembra', fee: nembraFee },
    { key: 'provider', fee: providerFee },
    { key: 'market', fee: marketFee },
    { key: 'payment', fee: paymentCosts },
  ] as const;
  return (
    <TitledSheet title={strings('predict.fees.title')} onClose={onClose} testID="predict-fee-breakdown-sheet">
      <View>
        <FeeRow
          title={strings('predict.fees.bet')}
          description={strings('predict.fees.bet_text')}
          amount={inDollars(preview.maxAmountSpent)}
        />
        {rows
          .filter(({ fee }) => fee > 0)
          .map(({ key, fee }) => (
            <FeeRow
              key={key}
              title={strings(`predict.fees.${key}`)}
              description={strings(`predict.fees.${key}_text`)}
              // An amount below a cent must not be shown as zero.
              amount={fee < 0.01 ? `<${inDollars(0.01)}` : inDollars(fee)}
            />
          ))}
      </View>
    </TitledSheet>
  );
}
