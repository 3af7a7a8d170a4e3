import { Input, type InputProps } from '@nembra/design-system';
import { LabeledField, type LabeledFieldProps } from '~/component-library/components/Form/LabeledField';

type TextFieldProps = InputProps & Pick<LabeledFieldProps, 'error' | 'labelEndAccessory'> & { label: string };

/** A text field for personal data. Autocorrection is off, because it would change names and places. */
export const TextField = ({ label, error, labelEndAccessory, ...input }: TextFieldProps) => (
  <LabeledField label={label} error={error} labelEndAccessory={labelEndAccessory}>
    <Input accessibilityLabel={label} isError={error !== undefined} autoCorrect={false} {...input} />
  </LabeledField>
);
