/*
 * Shows the interactive parts of the app's own component library: buttons, pressables, checkboxes,
 * radio buttons, fields, pickers, an accordion, and the head and foot of a sheet. Only Box comes
 * from the design system; Button, ButtonIcon, HelpText and Text are the local ones, though the
 * design system exports the same names with different props. Here a button takes its text as label
 * and its busy state as loading. The search text is the one value kept in state, and presses go to
 * the shared nothing.
 */
import { Box } from '@nembra/design-system';
import { useState } from 'react';
import { Accordion } from '~/component-library/components/Accordions/Accordion';
import { BottomSheetFooter } from '~/component-library/components/BottomSheets/BottomSheetFooter';
import { SheetHeader } from '~/component-library/components/BottomSheets/SheetHeader';
import { Button, ButtonSize, ButtonVariants } from '~/component-library/components/Buttons/Button';
import { ButtonIcon, ButtonIconSizes } from '~/component-library/components/Buttons/ButtonIcon';
import { ButtonSemantic, ButtonSemanticSeverity } from '~/component-library/components/Buttons/ButtonSemantic';
import { HeroButton } from '~/component-library/components/Buttons/HeroButton';
import { BaseInput } from '~/component-library/components/Form/BaseInput';
import { Checkbox } from '~/component-library/components/Form/Checkbox';
import { HelpText, HelpTextSeverity } from '~/component-library/components/Form/HelpText';
import { RadioButton } from '~/component-library/components/Form/RadioButton';
import { SearchTextField } from '~/component-library/components/Form/SearchTextField';
import { PickerBase } from '~/component-library/components/Pickers/PickerBase';
import { PickerNetwork } from '~/component-library/components/Pickers/PickerNetwork';
import { Pressable, PressableGH, PressableVariant } from '~/component-library/components/Pressable';
import { SelectValue } from '~/component-library/components/Select/SelectValue';
import { Text } from '~/component-library/components/Texts/Text';
import { Sample } from './Sample';
import { nothing } from './samples';

/**
 * Prop sets spread straight into Checkbox and RadioButton, so the field names must be props that
 * both accept. A flag left out is undefined: 'Off' sets none, and 'Danger' is unchecked. The label
 * is also the React key and so must stay unique. 'Read only' and 'Disabled' are checked, which
 * shows how a mark looks when it can't be changed.
 */
const STATES = [
  { label: 'Off' },
  { label: 'On', isChecked: true },
  { label: 'Danger', isDanger: true },
  { label: 'Danger, on', isDanger: true, isChecked: true },
  { label: 'Read only', isReadOnly: true, isChecked: true },
  { label: 'Disabled', isDisabled: true, isChecked: true },
];

/**
 * The checkbox row adds an indeterminate state to its own copy of the list, because the radio
 * buttons share STATES and are not shown with it. Inverse buttons stand on a box filled with the
 * icon colour, as they need a ground opposite to the usual one to be seen. Sheet header and footer
 * have their side margin and padding set to zero, so they line up with the sample around them. The
 * accordion starts expanded to show its content at once.
 */
export function LibraryControlSection() {
  // Starts with text so the search field is seen filled. The plain field above it gets neither a
  // value nor a change handler, so what is typed there is not kept here.
  const [search, setSearch] = useState('Ether');
  return (
    <>
      {Object.values(ButtonVariants).map((variant) => (
        <Sample key={variant} name={variant} isRow>
          <Button variant={variant} label="Send" startIconName="Send" onPress={nothing} />
          <Button variant={variant} label="Danger" isDanger onPress={nothing} />
          <Button variant={variant} label="Disabled" isDisabled onPress={nothing} />
          <Button variant={variant} label="Small" size={ButtonSize.Sm} onPress={nothing} />
          <Button variant={variant} label="At work" loading onPress={nothing} />
        </Sample>
      ))}
      <Sample name="On a dark ground">
        <Box twClassName="flex-row flex-wrap gap-3 rounded-xl bg-icon-default p-3">
          <Button variant={ButtonVariants.Primary} label="Main" isInverse onPress={nothing} />
          <Button variant={ButtonVariants.Secondary} label="Other" isInverse onPress={nothing} />
          <Button variant={ButtonVariants.Secondary} label="Danger" isInverse isDanger onPress={nothing} />
        </Box>
        <HeroButton onPress={nothing}>Buy for $25.00</HeroButton>
      </Sample>
      <Sample name="Opposites and icons" isRow>
        <ButtonSemantic severity={ButtonSemanticSeverity.Success} label="Up" onPress={nothing} />
        <ButtonSemantic severity={ButtonSemanticSeverity.Danger} label="Down" onPress={nothing} />
        {Object.values(ButtonIconSizes).map((size) => (
          <ButtonIcon key={size} iconName="Add" accessibilityLabel="Add" size={size} onPress={nothing} />
        ))}
      </Sample>
      <Sample name="Anything to press" isRow>
        <Pressable onPress={nothing}>
          <Text>Dims</Text>
        </Pressable>
        <PressableGH variant={PressableVariant.Highlight} onPress={nothing}>
          <Text>Gets a ground</Text>
        </PressableGH>
      </Sample>
      <Sample name="Checkbox" isRow>
        {[...STATES, { label: 'Some', isIndeterminate: true }].map((state) => (
          <Checkbox key={state.label} {...state} />
        ))}
      </Sample>
      <Sample name="Radio button" isRow>
        {STATES.map((state) => (
          <RadioButton key={state.label} {...state} />
        ))}
      </Sample>
      <Sample name="Fields">
        <BaseInput placeholder="Name" accessibilityLabel="Name" />
        <HelpText severity={HelpTextSeverity.Error}>This name is taken.</HelpText>
        <SearchTextField placeholder="Search" value={search} onChangeText={setSearch} />
      </Sample>
      <Sample name="Pickers">
        <PickerNetwork label="Ethereum" onPress={nothing} />
        <PickerBase onPress={nothing}>
          <SelectValue iconProps={{ variant: 'Token', name: 'USDC' }} label="USDC" description="on Base" />
        </PickerBase>
      </Sample>
      <Sample name="Accordion">
        <Accordion title="Details" isExpanded horizontalAlignment="Start">
          <Text>What stands below the title.</Text>
        </Accordion>
      </Sample>
      <Sample name="Head and foot of a sheet">
        <SheetHeader
          title="Accounts"
          onBack={nothing}
          actionButtonOptions={{ label: 'Edit', onPress: nothing }}
          style={{ marginHorizontal: 0 }}
        />
        <BottomSheetFooter
          style={{ paddingHorizontal: 0 }}
          buttonPropsArray={[
            { variant: ButtonVariants.Secondary, label: 'Cancel', onPress: nothing },
            { variant: ButtonVariants.Primary, label: 'Save', onPress: nothing },
          ]}
        />
      </Sample>
    </>
  );
}
