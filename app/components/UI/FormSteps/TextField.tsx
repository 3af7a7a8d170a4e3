import { Input, type InputProps } from '@nembra/design-system';
import { LabeledField, type LabeledFieldProps } from '~/component-library/components/Form/LabeledField';

type TextFieldProps = InputProps & Pick<LabeledFieldProps, 'error' | 'labelEndAccessory'> & { label: string };

/** A line of what is asked about a person. Names and places are not for the keyboard to correct. */
export const TextField = ({ label, error, labelEndAccessory, ...input }: TextFieldProps) => (
  <LabeledField label={label} error={error} labelEndAccessory={labelEndAccessory}>
    <Input accessibilityLabel={label} isError={error !== undefined} autoCorrect={false} {...input} />
  </LabeledField>
);
