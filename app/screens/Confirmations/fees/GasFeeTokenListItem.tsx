/*
 * Draws one line in the list of fee tokens: icon, symbol, balance or warning, and the cost of the
 * fee in that token. The amounts come from useGasFeeToken, while the parent decides what is
 * selected, what is warned about and what a press does.
 */
import {
  FontWeight,
  Icon,
  IconColor,
  IconSize,
  SelectableRow,
  Text,
  TextColor,
  TextVariant,
  useTailwind,
} from '@nembra/design-system';
import type { Hex } from '@nembra/primitives';
import { View } from 'react-native';
import { useMask } from '~/hooks/useMask';
import { strings } from '~/locales/i18n';
import { CostValue } from '../rows/InfoValue';
import { GasFeeTokenSelectorsIDs as ids } from '../testIds';
import { GasFeeTokenIcon } from './GasFeeTokenIcon';
import { useGasFeeToken } from './useGasFeeToken';

/** One token that can pay the fee, with the fee's amount and the account's balance. */
export function GasFeeTokenListItem({
  tokenAddress,
  isSelected,
  warning,
  onPress,
}: {
  tokenAddress: Hex;
  isSelected: boolean;
  /** Why the account cannot pay with it. */
  warning?: string;
  onPress: () => void;
}) {
  const tw = useTailwind();
  // Masks the balance; the fee's amount is displayed unmasked.
  const mask = useMask();
  const token = useGasFeeToken({ tokenAddress });
  // A token without details takes no place in the list.
  if (!token) return null;
  const { symbol, amountFiat, amountFormatted, balanceFormatted } = token;
  // A warning replaces the balance and blocks the row, unless the row is already selected: the
  // current choice stays enabled even when the account cannot pay with it.
  return (
    <SelectableRow
      isSelected={isSelected}
      isDisabled={warning !== undefined && !isSelected}
      onPress={onPress}
      testID={ids.option(symbol)}
    >
      <View style={tw('min-h-18 flex-row items-center gap-3 py-2')}>
        <GasFeeTokenIcon tokenAddress={tokenAddress} symbol={symbol} />
        <View style={tw('flex-1')}>
          <Text fontWeight={FontWeight.Medium}>{symbol}</Text>
          {warning ? (
            <WarningIndicator text={warning} />
          ) : (
            <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
              {strings('confirm.fee.token_balance', { balance: mask(balanceFormatted) })}
            </Text>
          )}
        </View>
        <CostValue fiat={amountFiat} native={`${amountFormatted} ${symbol}`} />
      </View>
    </SelectableRow>
  );
}

/**
 * The icon alone has the warning colour; the text keeps the muted colour of the balance it
 * replaces.
 */
export function WarningIndicator({ text }: { text: string }) {
  const tw = useTailwind();
  return (
    <View style={tw('flex-row items-center gap-1')}>
      <Icon name="Warning" size={IconSize.Xs} color={IconColor.WarningDefault} />
      <Text variant={TextVariant.BodySm} fontWeight={FontWeight.Medium} color={TextColor.TextAlternative}>
        {text}
      </Text>
    </View>
  );
}
