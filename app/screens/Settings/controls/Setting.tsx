/*
 * Lays out one setting as a title line, an optional description and optional content below.
 * SecurityOptionToggle builds on this by putting a switch at the end of the title line. Neither
 * holds state: the switch is given its value and reports a press through onOptionUpdated, so the
 * caller owns the value.
 */
import { FontWeight, Switch, Text, TextColor, TextVariant, useTailwind } from '@nembra/design-system';
import type { ReactNode } from 'react';
import { View } from 'react-native';

export type SettingProps = {
  title: string;
  description?: string;
  /** Shown on the title's line. */
  endAccessory?: ReactNode;
  /** Shown below the description. */
  children?: ReactNode;
  testID?: string;
};

/**
 * An empty description or missing children leave out their whole block, so no gap remains for
 * them.
 */
export function Setting({ title, description, endAccessory, children, testID }: SettingProps) {
  const tw = useTailwind();
  return (
    <View testID={testID} style={tw('gap-1')}>
      <View style={tw('flex-row items-center gap-4')}>
        <Text fontWeight={FontWeight.Medium} twClassName="flex-1">
          {title}
        </Text>
        {endAccessory}
      </View>
      {description ? (
        <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
          {description}
        </Text>
      ) : null}
      {children ? <View style={tw('pt-1')}>{children}</View> : null}
    </View>
  );
}

/**
 * Leaves out endAccessory, since the switch takes that slot. The testID marks the whole setting,
 * switchTestID the switch alone.
 */
export type SecurityOptionToggleProps = Omit<SettingProps, 'endAccessory'> & {
  value: boolean;
  onOptionUpdated: (isOn: boolean) => void;
  switchTestID?: string;
  isDisabled?: boolean;
};

export function SecurityOptionToggle({
  value,
  onOptionUpdated,
  switchTestID,
  isDisabled,
  ...props
}: SecurityOptionToggleProps) {
  return (
    <Setting
      {...props}
      endAccessory={
        <Switch
          testID={switchTestID}
          accessibilityLabel={props.title}
          isOn={value}
          isDisabled={isDisabled}
          onValueChange={onOptionUpdated}
        />
      }
    />
  );
}
