/*
 * Provides the labelled inputs of the fee form. FeeInput draws any of the fields and holds no
 * state, so the text and its checks stay with the parent. PriorityFeeInput wraps it for the tip
 * and adds the usual range from the current estimates.
 */
import { HelpText, Input, Label, Text, TextColor, TextVariant, useTailwind } from '@nembra/design-system';
import type { ReactNode } from 'react';
import { View } from 'react-native';
import { locale, strings } from '~/locales/i18n';
import { withDecimalMark } from '~/util/amounts';
import { useTransactionMetadataRequest } from '../../request/useTransactionMetadataRequest';
import { GasFeeModalSelectorsIDs } from '../../testIds';
import { useGasFeeEstimates } from '../useGasFeeEstimates';
import type { FeeField } from './readCustomFee';

export type FeeInputProps = {
  field: FeeField;
  value: string;
  onChange: (text: string) => void;
  error?: string;
  warning?: string;
  hint?: string;
};

export function FeeInput({ field, value, onChange, error, warning, hint }: FeeInputProps) {
  const tw = useTailwind();
  const label = strings(`confirm.fee.field.${field}`);
  // There is room for one remark: an error hides a warning, and either of them hides the hint.
  const remark = error ?? warning;
  // Gas is a whole number without a unit, so it gets the number pad and no gwei label; prices need
  // a decimal key.
  return (
    <View style={tw('gap-1 pb-4')}>
      <Label>{label}</Label>
      <Input
        value={value}
        onChangeText={onChange}
        accessibilityLabel={label}
        keyboardType={field === 'gas' ? 'number-pad' : 'decimal-pad'}
        isError={Boolean(error)}
        endAccessory={field === 'gas' ? undefined : <InfoLabel>{strings('confirm.fee.gwei')}</InfoLabel>}
        testID={GasFeeModalSelectorsIDs.input(field)}
      />
      {remark ? <HelpText severity={error ? 'danger' : 'warning'}>{remark}</HelpText> : null}
      {!remark && hint ? <InfoLabel>{hint}</InfoLabel> : null}
    </View>
  );
}

export function PriorityFeeInput(props: Omit<FeeInputProps, 'field' | 'hint'>) {
  const { gasFeeEstimates } = useGasFeeEstimates(useTransactionMetadataRequest()?.networkClientId);
  // Stays undefined until the estimates arrive, and the input then simply has no hint.
  const hint =
    gasFeeEstimates &&
    strings('confirm.fee.usual_tip', {
      low: withDecimalMark(locale, gasFeeEstimates.low.suggestedMaxPriorityFeePerGas),
      high: withDecimalMark(locale, gasFeeEstimates.high.suggestedMaxPriorityFeePerGas),
    });
  // The field and hint follow the spread, so nothing in `props` can replace them.
  return <FeeInput {...props} field="maxPriorityFeePerGas" hint={hint} />;
}

function InfoLabel({ children }: { children: ReactNode }) {
  return (
    <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
      {children}
    </Text>
  );
}
