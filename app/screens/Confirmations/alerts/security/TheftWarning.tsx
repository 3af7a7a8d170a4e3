/*
 * Renders a heading that names what the user stands to lose, a description of the threat, and a
 * link that opens the security alert in a sheet. The description is requested without an amount,
 * so the figure appears in the heading alone.
 */
import { Text, TextButton, TextVariant, useTailwind } from '@nembra/design-system';
import { View } from 'react-native';
import { Reason } from '~/constants/securityAlerts';
import { strings } from '~/locales/i18n';
import { useTokenAmount } from '../../amounts/TransferProvider';
import { useFiatFormatter } from '../../amounts/useFiatFormatter';
import { useConfirmationContext } from '../../ConfirmationContext';
import { MultipleAlertModal } from '../MultipleAlertModal';
import { AlertKeys } from '../types';
import { getBlockaidBannerDescription } from './texts';
import { useAmountAtRisk } from './useAmountAtRisk';
import { useSecurityAlertResponse } from './useSecurityAlertResponse';

/** The heading of a request known as theft. */
export function TheftWarning() {
  const tw = useTailwind();
  const { showSheet } = useConfirmationContext();
  const reason = useSecurityAlertResponse().securityAlertResponse?.reason ?? Reason.other;
  const fiatValue = useTokenAmount()?.fiatValue;
  const formatFiat = useFiatFormatter();
  // Called even when the fiat value is used instead, because hooks must run in the same order on
  // every render.
  const atRisk = useAmountAtRisk(reason);
  // Fiat comes first, then the token amount with its unit. A fiat value that is missing or zero
  // falls through, and if neither exists the heading says "could lose" without a figure.
  const amount = fiatValue ? formatFiat(fiatValue) : atRisk;
  return (
    <View role="alert" style={tw('items-start gap-2 pb-4')}>
      <Text variant={TextVariant.DisplayMd} style={{ maxWidth: '100%' }}>
        {amount ? strings('confirm.theft.you_would_lose', { amount }) : strings('confirm.theft.you_could_lose')}
      </Text>
      <Text>{getBlockaidBannerDescription(reason)}</Text>
      <TextButton
        endIconName="ArrowRight"
        onPress={() => showSheet(<MultipleAlertModal alertKey={AlertKeys.Blockaid} />)}
      >
        {strings('confirm.theft.why')}
      </TextButton>
    </View>
  );
}
