/*
 * Fits a network's avatar, its name and a down arrow into a select button.
 */
import { Icon, IconColor, IconSize, SelectButton } from '@nembra/design-system';
import { memo } from 'react';
import { View } from 'react-native';
import { NetworkAvatar } from '../../Avatars/NetworkAvatar';
import type { PickerNetworkProps } from './types';

export const PICKERNETWORK_ARROW_TESTID = 'pickernetwork-arrow';

/** A button that shows the selected network and opens the list of networks. */
export const PickerNetwork = memo(function PickerNetwork({ label, imageSource, style, ...props }: PickerNetworkProps) {
  // The button is centred and, in a column, only as wide as its content. The maximum width keeps a
  // long name within the parent. A caller's `style` comes last and can change both.
  return (
    <SelectButton
      {...props}
      startAccessory={<NetworkAvatar name={label} imageSource={imageSource} size="24" />}
      endAccessory={
        <View testID={PICKERNETWORK_ARROW_TESTID}>
          <Icon name="ArrowDown" size={IconSize.Sm} color={IconColor.IconAlternative} />
        </View>
      }
      style={[{ alignSelf: 'center', maxWidth: '100%' }, style]}
    >
      {label}
    </SelectButton>
  );
});
