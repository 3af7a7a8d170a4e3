import { FontWeight, HelpText, Label, TextColor, TextVariant, useTailwind } from '@nembra/design-system';
import type { ReactNode } from 'react';
import { View } from 'react-native';

export type LabeledFieldProps = {
  label: ReactNode;
  /** Shown after the label, such as a help button. */
  labelEndAccessory?: ReactNode;
  /** The control and its explanation. */
  children: ReactNode;
  error?: string;
  errorTestID?: string;
};

/** A form control with its label above and its error message below. */
export function LabeledField({ label, labelEndAccessory, children, error, errorTestID }: LabeledFieldProps) {
  const tw = useTailwind();
  return (
    <View style={tw('gap-2')}>
      <View style={tw('min-h-6 flex-row items-center gap-1')}>
        <Label variant={TextVariant.BodySm} fontWeight={FontWeight.Medium} color={TextColor.TextAlternative}>
          {label}
        </Label>
        {labelEndAccessory}
      </View>
      {children}
      {error ? (
        <HelpText severity="danger" testID={errorTestID}>
          {error}
        </HelpText>
      ) : null}
    </View>
  );
}
