/*
 * Shows the form controls of the design system, from text fields and help text to switches,
 * sliders, segmented controls and select buttons. Four pieces of local state drive the samples
 * meant to be tried; the others get fixed values and no change handler, so they hold one look such
 * as disabled, error or off. Nothing typed or chosen leaves this component.
 */
import {
  ButtonIcon,
  FilterButton,
  HelpText,
  HelpTextSeverity,
  Icon,
  Input,
  Label,
  SegmentedControl,
  SegmentedControlSize,
  SelectButton,
  SelectButtonEndArrow,
  SelectButtonSize,
  Slider,
  Switch,
  TextButton,
} from '@nembra/design-system';
import { useState } from 'react';
import { Sample } from './Sample';

export function FieldSection() {
  // Feeds the first field alone. The password, chain ID and disabled fields have constant values,
  // and the search field is given no value, so its text isn't tracked here.
  const [text, setText] = useState('Gnosis');
  // Drives the fingerprint switch; the two switches below it are pinned to off and to disabled
  // while on.
  const [isOn, setIsOn] = useState(true);
  // Shared by the segmented controls of each size, so choosing a period in one moves the selection
  // in the others. It must equal one of the values in periods, as '1D' does, for a segment to be
  // selected.
  const [period, setPeriod] = useState('1D');
  // Moves the first slider, which starts at 25; the disabled one stays at 60.
  const [leverage, setLeverage] = useState(25);
  // The label doubles as the value, so '1W' is both what is shown and what onChange is expected to
  // hand to setPeriod.
  const periods = ['1D', '1W', '1M', '3M', '1Y', 'All'].map((value) => ({ value, label: value }));
  return (
    <>
      <Sample name="Fields">
        <Label variant="body-sm" fontWeight="medium" color="text-alternative">
          Network name
        </Label>
        <Input value={text} onChangeText={setText} accessibilityLabel="Network name" />
        <Input
          placeholder="Search by name or address"
          startAccessory={<Icon name="Search" color="icon-alternative" />}
        />
        <Input
          value="correct horse battery"
          secureTextEntry
          accessibilityLabel="Password"
          endAccessory={<ButtonIcon iconName="EyeSlash" accessibilityLabel="Show password" />}
        />
        <Input value="10" isError accessibilityLabel="Chain ID" endAccessory={<TextButton>Use 100</TextButton>} />
        <HelpText severity={HelpTextSeverity.Danger}>
          This RPC address answers for chain 100, not 10. Use 100, or enter another RPC address.
        </HelpText>
        <Input value="Disabled" isDisabled accessibilityLabel="Disabled" />
      </Sample>
      <Sample name="Help">
        <HelpText>At least eight characters.</HelpText>
        {Object.values(HelpTextSeverity).map((severity) => (
          <HelpText key={severity} severity={severity} showIcon>
            What this is about, in one sentence.
          </HelpText>
        ))}
      </Sample>
      <Sample name="Switch">
        <Switch label="Unlock with fingerprint" isOn={isOn} onValueChange={setIsOn} />
        <Switch label="Off" isOn={false} />
        <Switch label="Disabled" isOn isDisabled />
      </Sample>
      <Sample name="Slider">
        <Slider value={leverage} onValueChange={setLeverage} showRangeLabels accessibilityLabel="Part of balance" />
        <Slider value={60} isDisabled showRangeDots accessibilityLabel="Disabled" />
      </Sample>
      <Sample name="One of several">
        {Object.values(SegmentedControlSize).map((size) => (
          <SegmentedControl key={size} size={size} options={periods} value={period} onChange={setPeriod} />
        ))}
      </Sample>
      <Sample name="Filters" isRow>
        <FilterButton isSelected>All</FilterButton>
        <FilterButton>Sent</FilterButton>
        <FilterButton variant="bare">Received</FilterButton>
        <FilterButton isDisabled size="sm">
          Disabled
        </FilterButton>
      </Sample>
      <Sample name="Select" isRow>
        {Object.values(SelectButtonSize).map((size) => (
          <SelectButton key={size} size={size}>
            Ethereum
          </SelectButton>
        ))}
        {Object.values(SelectButtonEndArrow).map((endArrow) => (
          <SelectButton key={endArrow} endArrow={endArrow} placeholder="Choose" />
        ))}
        <SelectButton isDanger>Wrong network</SelectButton>
      </Sample>
    </>
  );
}
