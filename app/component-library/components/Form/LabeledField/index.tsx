import { FontWeight, HelpText, Label, TextColor, TextVariant, useTailwind } from '@nembra/design-system';
import type { ReactNode } from 'react';
import { View } from 'react-native';

export type LabeledFieldProps = {
  label: ReactNode;
  /** After the label, such as a way to an explanation. */
  labelEndAccessory?: ReactNode;
  /** The control, and what explains it. */
  children: ReactNode;
  error?: string;
  errorTestID?: string;
};

/** A control of a form under its name, and over what is wrong with it. */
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
