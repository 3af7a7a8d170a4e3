/*
 * Shows which token pays the network fee and opens the sheet for changing it. The row decides from
 * the transaction's list of fee tokens whether to appear, and the button inside it reads the
 * selected token from the same transaction. A choice made in the sheet is stored on the
 * transaction, so nothing is passed back to the button.
 */
import { FontWeight, Icon, IconColor, IconSize, Text, Touchable, useTailwind } from '@nembra/design-system';
import { View } from 'react-native';
import { NATIVE_TOKEN_ADDRESS } from '~/constants/tokens';
import { strings } from '~/locales/i18n';
import { useConfirmationContext } from '../ConfirmationContext';
import { useTransactionMetadataRequest } from '../request/useTransactionMetadataRequest';
import { InfoRow } from '../rows/InfoRow';
import { GasFeeTokenSelectorsIDs } from '../testIds';
import { GasFeeTokenIcon, GasFeeTokenIconSize } from './GasFeeTokenIcon';
import { GasFeeTokenModal } from './GasFeeTokenModal';
import { useGasFeeToken } from './useGasFeeToken';

/** The token that pays the fee, with a button to change it. Hidden when there is no choice. */
export function GasFeeTokenRow() {
  const transaction = useTransactionMetadataRequest();
  if (!transaction?.gasFeeTokens?.length) return null;
  return (
    <InfoRow label={strings('confirm.fee.pay_with')}>
      <GasFeeTokenButton />
    </InfoRow>
  );
}

function GasFeeTokenButton() {
  const tw = useTailwind();
  const { showSheet, isAnswering } = useConfirmationContext();
  // No selected token means that the fee is paid in the network's coin.
  const tokenAddress = useTransactionMetadataRequest()?.selectedGasFeeToken ?? NATIVE_TOKEN_ADDRESS;
  const token = useGasFeeToken({ tokenAddress });
  // Without the token's details there is no symbol to display or read out, so the row keeps its
  // label but has no button.
  if (!token) return null;
  const { symbol } = token;
  return (
    <Touchable
      accessibilityRole="button"
      accessibilityLabel={strings('confirm.fee.change_token', { symbol })}
      isDisabled={isAnswering}
      onPress={() => showSheet(<GasFeeTokenModal />)}
      style={tw('min-h-11 justify-center')}
      testID={GasFeeTokenSelectorsIDs.BUTTON}
    >
      <View style={tw('flex-row items-center gap-1.5 rounded-lg bg-muted px-2 py-1')}>
        <GasFeeTokenIcon tokenAddress={tokenAddress} symbol={symbol} size={GasFeeTokenIconSize.Sm} />
        <Text fontWeight={FontWeight.Medium}>{symbol}</Text>
        <Icon name="ArrowDown" size={IconSize.Xs} color={IconColor.IconAlternative} />
      </View>
    </Touchable>
  );
}
