import {
  FontWeight,
  Icon,
  IconColor,
  SelectableRow,
  Text,
  TextColor,
  TextVariant,
  useIsTextEnlarged,
  useTailwind,
} from '@nembra/design-system';
import type { TransactionMeta } from '@nembra/transaction-controller';
import { View } from 'react-native';
import { CostValue } from '../../rows/InfoValue';
import { GasFeeModalSelectorsIDs } from '../../testIds';
import type { GasPrices } from '../calculateFee';
import { describeSpeed } from '../GasSpeed';
import { useFeeCalculations } from '../useFeeCalculations';
import { useGasFeeEstimates } from '../useGasFeeEstimates';

/** A fee level with its cost. One without prices opens a form. */
export function GasOption({
  transaction,
  level,
  prices,
  onPress,
}: {
  transaction: TransactionMeta;
  level: string;
  prices?: GasPrices;
  onPress: () => void;
}) {
  const tw = useTailwind();
  const { name, time } = describeSpeed(level, useGasFeeEstimates(transaction.networkClientId).gasFeeEstimates);
  const fee = useFeeCalculations({ ...transaction, txParams: { ...transaction.txParams, ...prices } });
  const isSelected = transaction.userFeeLevel === level;
  // Beside the cost, an enlarged name would break in the middle of a word.
  const isStacked = useIsTextEnlarged();
  return (
    <SelectableRow isSelected={isSelected} onPress={onPress} testID={GasFeeModalSelectorsIDs.option(level)}>
      <View style={tw('min-h-16 py-2', isStacked ? 'gap-1' : 'flex-row items-center gap-3')}>
        <View style={isStacked ? undefined : tw('flex-1')}>
          <Text fontWeight={FontWeight.Medium}>{name}</Text>
          {time ? (
            <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
              {time}
            </Text>
          ) : null}
        </View>
        <View style={tw('flex-row items-center justify-end gap-3')}>
          {prices || isSelected ? <CostValue fiat={fee.estimatedFeeFiat} native={fee.estimatedFeeNative} /> : null}
          {prices ? null : <Icon name="ArrowRight" color={IconColor.IconAlternative} />}
        </View>
      </View>
    </SelectableRow>
  );
}
