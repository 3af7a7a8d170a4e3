/*
 * Puts a text label on the shared checkbox and keeps no state of its own. A press hands the
 * opposite of the current `isChecked` to `onChange`, so the parent has to store that value and
 * pass it back.
 */
import { Text, TextVariant } from '@nembra/design-system';
import { Checkbox } from '~/component-library/components/Form/Checkbox';

type AcknowledgementProps = {
  text: string;
  isChecked: boolean;
  onChange: (isChecked: boolean) => void;
  isDisabled?: boolean;
  testID: string;
  textTestID: string;
};

/** A statement that the user has to tick before continuing. */
export function Acknowledgement({ text, onChange, textTestID, ...checkbox }: AcknowledgementProps) {
  return (
    <Checkbox
      {...checkbox}
      onPress={() => onChange(!checkbox.isChecked)}
      style={{ alignItems: 'flex-start' }}
      checkboxStyle={{ marginTop: 2 }}
      label={
        <Text variant={TextVariant.BodySm} testID={textTestID}>
          {text}
        </Text>
      }
    />
  );
}
