import {
  Box,
  Button,
  ButtonVariant,
  Text,
  TextColor,
  TextOrChildren,
  TextVariant,
  useTailwind,
  useThemeColors,
} from '@nembra/design-system';
import { useRef } from 'react';
import { ScrollView } from 'react-native';
import { AvatarSize } from '~/component-library/components/Avatars/Avatar';
import { IconAvatar } from '~/component-library/components/Avatars/IconAvatar';
import { BottomSheet, type BottomSheetRef } from '~/component-library/components/BottomSheets/BottomSheet';
import { strings } from '~/locales/i18n';
import { useParams } from '~/util/navigation/navUtils';
import type { SuccessErrorSheetParams } from '~/util/navigation/successErrorSheet';
import { SuccessErrorSheetSelectorsIDs } from './testIds';

const ICON_BY_TYPE = { success: 'Check', error: 'Danger' } as const;

/** Reports a success or an error, with buttons to continue. */
export function SuccessErrorSheet() {
  const tw = useTailwind();
  const colors = useThemeColors();
  const sheet = useRef<BottomSheetRef>(null);
  const params = useParams<SuccessErrorSheetParams>();
  const { type, title, description, primaryButtonLabel, secondaryButtonLabel } = params;
  const { icon = ICON_BY_TYPE[type], iconColor = `${type}-default` } = params;
  const isCentred = params.descriptionAlign === 'center';
  const alignment = isCentred ? 'text-center' : undefined;

  const closeThen = (action?: () => void) => sheet.current?.onCloseBottomSheet(() => action?.());
  const pressPrimary = () => {
    // A button without an action only closes the sheet.
    if (params.closeOnPrimaryButtonPress || !params.onPrimaryButtonPress) closeThen(params.onPrimaryButtonPress);
    else params.onPrimaryButtonPress();
  };

  return (
    <BottomSheet
      ref={sheet}
      isInteractable={params.isInteractable}
      onClose={(wasButtonPressed) => !wasButtonPressed && params.onClose?.()}
      accessibilityLabel={title}
      testID={SuccessErrorSheetSelectorsIDs.CONTAINER}
    >
      <ScrollView contentContainerStyle={tw('gap-2 px-6 pt-6', isCentred && 'items-center')}>
        <IconAvatar
          name={icon}
          size={AvatarSize.Xl}
          iconColor={iconColor}
          backgroundColor={colors[params.iconColor ? 'background-muted' : `${type}-muted`]}
          style={tw('mb-2')}
        />
        <Text variant={TextVariant.HeadingMd} accessibilityRole="header" twClassName={alignment}>
          {title}
        </Text>
        <TextOrChildren textProps={{ color: TextColor.TextAlternative, twClassName: alignment }}>
          {description}
        </TextOrChildren>
      </ScrollView>
      <Box gap={3} paddingHorizontal={6} paddingTop={6}>
        {primaryButtonLabel ? (
          <Button size="lg" isFullWidth onPress={pressPrimary} testID={SuccessErrorSheetSelectorsIDs.PRIMARY_BUTTON}>
            {primaryButtonLabel}
          </Button>
        ) : null}
        {secondaryButtonLabel ? (
          <Button
            variant={ButtonVariant.Secondary}
            size="lg"
            isFullWidth
            onPress={() => closeThen(params.onSecondaryButtonPress)}
            testID={SuccessErrorSheetSelectorsIDs.SECONDARY_BUTTON}
          >
            {secondaryButtonLabel}
          </Button>
        ) : null}
        {/* A screen reader cannot reach the backdrop or the drag handle, so without this button the sheet could not be closed. */}
        {!primaryButtonLabel && !secondaryButtonLabel && params.isInteractable !== false ? (
          <Button variant={ButtonVariant.Secondary} isFullWidth onPress={() => sheet.current?.onCloseBottomSheet()}>
            {strings('controls.close')}
          </Button>
        ) : null}
      </Box>
    </BottomSheet>
  );
}
