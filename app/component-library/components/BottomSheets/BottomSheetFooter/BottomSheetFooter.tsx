import { ButtonRow } from '@nembra/design-system';
import { View } from 'react-native';
import { withPlaces } from '../../../withPlaces';
import { Button, ButtonSize, ButtonWidthTypes } from '../../Buttons/Button';
import { type BottomSheetFooterProps, ButtonsAlignment } from './types';

export const TESTID_BOTTOMSHEETFOOTER = 'bottomsheetfooter';
export const TESTID_BOTTOMSHEETFOOTER_BUTTON = 'bottomsheetfooter-button';
export const TESTID_BOTTOMSHEETFOOTER_BUTTON_SUBSEQUENT = 'bottomsheetfooter-button-subsequent';
export const DEFAULT_BOTTOMSHEETFOOTER_BUTTONSALIGNMENT = ButtonsAlignment.Horizontal;

/** The buttons at the bottom of a sheet, either side by side with equal width or stacked. */
export function BottomSheetFooter({
  buttonPropsArray,
  buttonsAlignment = DEFAULT_BOTTOMSHEETFOOTER_BUTTONSALIGNMENT,
  style,
}: BottomSheetFooterProps) {
  const buttons = withPlaces(buttonPropsArray).map(({ item: buttonProps, key, isFirst }) => (
    <Button
      key={key}
      size={ButtonSize.Lg}
      width={ButtonWidthTypes.Full}
      testID={isFirst ? TESTID_BOTTOMSHEETFOOTER_BUTTON : TESTID_BOTTOMSHEETFOOTER_BUTTON_SUBSEQUENT}
      {...buttonProps}
    />
  ));
  return (
    <View testID={TESTID_BOTTOMSHEETFOOTER} style={[{ gap: 12, paddingHorizontal: 24, paddingTop: 16 }, style]}>
      {buttonsAlignment === ButtonsAlignment.Horizontal ? <ButtonRow>{buttons}</ButtonRow> : buttons}
    </View>
  );
}
