/*
 * The form controls of a Moxel's interface. Each one reads and writes its value through
 * useMoxelInput under its name and form, so the interface state holds the answers and the controls
 * keep little of their own. MoxelUIField wraps a control and passes its label and error down by
 * context, which spares the template from repeating them on the control.
 */
import { AvatarAccount, Input, type InputProps, Switch, Text, useTailwind } from '@nembra/design-system';
import type { CaipChainId } from '@nembra/primitives';
import { isCaipAccountId, parseCaipAccountId, toCaipAccountId } from '@nembra/primitives';
import { createContext, type ReactNode, useContext, useState } from 'react';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { Checkbox } from '~/component-library/components/Form/Checkbox';
import { FieldButton } from '~/component-library/components/Form/FieldButton';
import { LabeledField } from '~/component-library/components/Form/LabeledField';
import { RadioButton } from '~/component-library/components/Form/RadioButton';
import { strings } from '~/locales/i18n';
import { selectAvatarAccountType } from '~/selectors/settings';
import type { ShownOption } from '../inputMappers';
import { useMoxelInput } from '../MoxelInterfaceProvider';
import { OptionSheet } from './OptionSheet';

/**
 * Applies to typing and to a value that the Moxel sets, which maxLength alone might not cut.
 */
const LONGEST_INPUT = 10_000;

type Bound = { name: string; form?: string; disabled?: boolean };

/** The label of the surrounding field, for screen readers. */
const FieldLabel = createContext<{ label?: string; hasError?: boolean }>({});
/**
 * Outside a field this gives an empty object, so callers need a fallback for the label.
 */
export const useFieldLabel = () => useContext(FieldLabel);

/**
 * An empty error string counts as no error for the controls inside.
 */
export function MoxelUIField({ label, error, children }: { label?: string; error?: string; children?: ReactNode }) {
  return (
    <FieldLabel value={{ label, hasError: Boolean(error) }}>
      <LabeledField label={label ?? ''} error={error}>
        {children}
      </LabeledField>
    </FieldLabel>
  );
}

/**
 * The id is taken out so that the spread does not hand it to Input. The spread comes first, so the
 * fixed props below it win.
 */
export function MoxelUIInput({
  name,
  form,
  disabled,
  id: _id,
  ...props
}: Bound & { id?: string } & Pick<InputProps, 'placeholder' | 'secureTextEntry' | 'keyboardType'>) {
  // A stored value that is not a string, such as one left by another kind of control, is shown as
  // empty text.
  const [value, setValue] = useMoxelInput<string>(name, form, props.secureTextEntry);
  const { label, hasError } = useFieldLabel();
  return (
    <Input
      {...props}
      value={typeof value === 'string' ? value.slice(0, LONGEST_INPUT) : ''}
      onChangeText={setValue}
      isDisabled={disabled}
      isError={hasError}
      accessibilityLabel={label ?? props.placeholder ?? name}
      // Text typed for a Moxel must not be stored or filled in by the phone.
      autoComplete="off"
      maxLength={LONGEST_INPUT}
    />
  );
}

/** Keeps the address together with its chain, the form that the Moxel expects. */
export function MoxelUIAddressInput({
  name,
  form,
  chainId,
  displayAvatar = true,
  disabled,
  placeholder,
}: Bound & { chainId: CaipChainId; displayAvatar?: boolean; placeholder?: string }) {
  const [stored, setStored] = useMoxelInput<string>(name, form);
  const { label, hasError } = useFieldLabel();
  // Only the address is shown, without its chain. Anything but a full account ID gives an empty
  // string, which also hides the avatar.
  const known = typeof stored === 'string' && isCaipAccountId(stored) ? parseCaipAccountId(stored).address : '';
  // Partly typed text may not be a valid address yet.
  const [typed, setTyped] = useState(known);
  // A valid stored address wins, so a change by the Moxel shows up. Otherwise the field shows the
  // local text, without which rejected typing would vanish at once.
  const shown = known || typed;
  const variant = useSelector(selectAvatarAccountType);
  const change = (text: string) => {
    const address = text.trim();
    setTyped(address);
    const accountId = `${chainId}:${address}`;
    // With chain "eip155:1", typing " 0xab " is tested as "eip155:1:0xab". Text that makes no
    // valid ID, such as an empty field, stores null, so the Moxel does not keep an earlier
    // address.
    setStored(isCaipAccountId(accountId) ? toCaipAccountId(chainId, address) : null);
  };
  return (
    <Input
      value={shown}
      onChangeText={change}
      isDisabled={disabled}
      isError={hasError}
      placeholder={placeholder}
      accessibilityLabel={label ?? placeholder ?? name}
      autoCapitalize="none"
      autoCorrect={false}
      startAccessory={
        displayAvatar && known ? <AvatarAccount address={known} size="sm" variant={variant} /> : undefined
      }
    />
  );
}

export function MoxelUICheckbox({
  name,
  form,
  label,
  variant,
  disabled,
}: Bound & { label?: string; variant?: 'default' | 'toggle' }) {
  const tw = useTailwind();
  // An unset value is drawn as unchecked, but nothing is stored until the user changes it.
  const [isChecked = false, setIsChecked] = useMoxelInput<boolean>(name, form);
  const spoken = label ?? name;
  // Every variant except "toggle", including none, gets the checkbox. It reports only a press, so
  // the new value is worked out here, whereas the switch passes its new value itself.
  if (variant !== 'toggle') {
    return (
      <View style={tw('min-h-11 justify-center')}>
        <Checkbox
          label={label}
          accessibilityLabel={spoken}
          isChecked={isChecked}
          isDisabled={disabled}
          onPress={() => setIsChecked(!isChecked)}
        />
      </View>
    );
  }
  return (
    <View style={tw('min-h-11 flex-row items-center justify-between gap-4')}>
      <Text twClassName="shrink">{label}</Text>
      <Switch accessibilityLabel={spoken} isOn={isChecked} isDisabled={disabled} onValueChange={setIsChecked} />
    </View>
  );
}

type Choice = Bound & { options: ShownOption[] };

/**
 * An option is blocked if the whole group or the option itself is disabled. A value that matches
 * no option leaves all of them unchecked.
 */
export function MoxelUIRadioGroup({ name, form, disabled, options }: Choice) {
  const tw = useTailwind();
  const [value, setValue] = useMoxelInput<string>(name, form);
  const { label } = useFieldLabel();
  return (
    <View role="radiogroup" aria-label={label ?? name} style={tw('gap-4 py-2')}>
      {options.map((option) => (
        <RadioButton
          key={option.value}
          label={option.name}
          accessibilityLabel={option.name}
          isChecked={option.value === value}
          isDisabled={disabled || option.disabled}
          onPress={() => setValue(option.value)}
        />
      ))}
    </View>
  );
}

/**
 * Shows the name of the stored option, or the placeholder if the value matches none. The option's
 * value doubles as its key in the sheet, so values must be unique.
 */
export function MoxelUIDropdown({ name, form, disabled, options }: Choice) {
  const [value, setValue] = useMoxelInput<string>(name, form);
  const [isOpen, setIsOpen] = useState(false);
  const { label = strings('moxels.choose') } = useFieldLabel();
  // The sheet is mounted only while open. Choosing an option stores it, and the sheet's onClose
  // then resets isOpen, which removes the sheet.
  return (
    <>
      <FieldButton
        label={label}
        value={options.find((option) => option.value === value)?.name}
        placeholder={strings('moxels.choose')}
        isDisabled={disabled}
        onPress={() => setIsOpen(true)}
      />
      {isOpen ? (
        <OptionSheet
          title={label}
          options={options.map((option) => ({ ...option, key: option.value, drawn: <Text>{option.name}</Text> }))}
          selectedKey={value}
          onSelect={setValue}
          onClose={() => setIsOpen(false)}
        />
      ) : null}
    </>
  );
}
