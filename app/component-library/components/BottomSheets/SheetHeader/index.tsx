import { ButtonIcon, useControlWords } from '@nembra/design-system';
import { type StyleProp, View, type ViewStyle } from 'react-native';
import { Button, ButtonVariants } from '../../Buttons/Button';
import { Text, TextVariant } from '../../Texts/Text';

export const SHEET_HEADER_BACK_BUTTON_ID = 'sheet-header-back-button';
export const SHEET_HEADER_ACTION_BUTTON_ID = 'sheet-header-action-button';

type SheetHeaderProps = {
  title: string;
  onBack?: () => void;
  actionButtonOptions?: { label: string; onPress: () => void };
  style?: StyleProp<ViewStyle>;
};

const SLOT = { flex: 1, flexDirection: 'row', alignItems: 'center' } as const;

/** A centred title between a back button and an action button. */
export function SheetHeader({ title, onBack, actionButtonOptions, style }: SheetHeaderProps) {
  const words = useControlWords();
  return (
    <View style={[{ minHeight: 32, marginVertical: 16, marginHorizontal: 24, flexDirection: 'row', gap: 8 }, style]}>
      <View style={SLOT}>
        {onBack ? (
          <ButtonIcon
            iconName="Arrow2Left"
            accessibilityLabel={words.back}
            onPress={onBack}
            testID={SHEET_HEADER_BACK_BUTTON_ID}
            twClassName="-ml-2"
          />
        ) : null}
      </View>
      <Text
        variant={TextVariant.HeadingSM}
        accessibilityRole="header"
        style={{ flexShrink: 1, alignSelf: 'center', textAlign: 'center' }}
      >
        {title}
      </Text>
      <View style={[SLOT, { justifyContent: 'flex-end' }]}>
        {actionButtonOptions ? (
          <Button
            variant={ButtonVariants.Link}
            {...actionButtonOptions}
            style={{ alignSelf: 'center' }}
            testID={SHEET_HEADER_ACTION_BUTTON_ID}
          />
        ) : null}
      </View>
    </View>
  );
}
