import { FontWeight, Icon, IconSize, Text, TextVariant, Touchable, useTailwind } from '@nembra/design-system';
import { formatPerpsFiat, getPerpsDisplaySymbol } from '@nembra/perps-controller';
import { useState } from 'react';
import { strings } from '~/locales/i18n';
import { formatPositionSize } from '~/util/perps';
import { usePerpsOrderContext, usePerpsOrderFigures } from '../order/PerpsOrderProvider';
import { PerpsProOrderFormSelectorsIDs as ids } from '../testIds';
import { finalizeNumericTextInput } from './numericInput';
import { ProField } from './ProField';

/** The order's size in coins or dollars. A size typed in coins is sent exactly. */
export function SizeField() {
  const tw = useTailwind();
  const [isInCoins, setInCoins] = useState(true);
  const { orderForm, setAmount, setCoins } = usePerpsOrderContext();
  const { size, worth, dollars, szDecimals, executionPrice } = usePerpsOrderFigures();
  const ticker = getPerpsDisplaySymbol(orderForm.asset);
  const unit = isInCoins ? ticker : 'USD';
  const hasSize = Number(size) > 0;
  const other = isInCoins ? formatPerpsFiat(worth) : `${formatPositionSize(size, szDecimals)} ${ticker}`;
  return (
    <ProField
      key={unit}
      label={hasSize ? strings('perps.pro.size_about', { amount: other }) : strings('perps.pro.size')}
      accessibilityLabel={`${strings('perps.pro.size')}, ${unit}`}
      value={isInCoins ? (hasSize ? finalizeNumericTextInput(size) : '') : dollars}
      decimals={isInCoins ? szDecimals : 2}
      onChange={(value) =>
        isInCoins ? setCoins(value, value && (Number(value) * executionPrice).toFixed(2)) : setAmount(value)
      }
      endAccessory={
        <Touchable
          onPress={() => setInCoins(!isInCoins)}
          accessibilityLabel={strings('perps.pro.change_unit', { unit: isInCoins ? 'USD' : ticker })}
          style={tw('min-h-11 flex-row items-center gap-1')}
          testID={ids.SIZE_UNIT}
        >
          <Text variant={TextVariant.BodySm} fontWeight={FontWeight.Medium}>
            {unit}
          </Text>
          <Icon name="SwapVertical" size={IconSize.Sm} color="primary-default" />
        </Touchable>
      }
      testID={ids.SIZE}
    />
  );
}
