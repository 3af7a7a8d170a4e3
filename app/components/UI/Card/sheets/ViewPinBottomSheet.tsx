import { Button, Skeleton, Text, TextColor, useTailwind } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { useCallback, useEffect, useState } from 'react';
import { Image, View } from 'react-native';
import { TitledSheet } from '~/component-library/components/BottomSheets/TitledSheet';
import { strings } from '~/locales/i18n';
import { goBackIfFocused } from '~/util/navigation/navUtils';
import { useCardPinToken } from '../home/useCardPinToken';
import { useForgetOnLeave } from '../hooks/useForgetOnLeave';
import { CardScreenshotDeterrent } from '../signIn/CardScreenshotDeterrent';
import { getCardProviderErrorMessage } from '../signIn/getCardProviderErrorMessage';
import { ViewPinBottomSheetSelectors as ids } from '../testIds';

/** Shows the card's PIN, as a picture from its issuer. */
export function ViewPinBottomSheet() {
  const tw = useTailwind();
  const navigation = useNavigation();
  const { generatePinToken, error, imageUrl, reset } = useCardPinToken();
  const [isDrawn, setIsDrawn] = useState(false);
  const [hasNoPicture, setHasNoPicture] = useState(false);

  const load = useCallback(() => {
    setHasNoPicture(false);
    setIsDrawn(false);
    // The failure is shown through `error`.
    generatePinToken().catch(() => undefined);
  }, [generatePinToken]);
  useEffect(load, [load]);
  useForgetOnLeave(() => {
    reset();
    goBackIfFocused(navigation);
  });

  const hasFailed = error !== null || hasNoPicture;
  return (
    <TitledSheet
      title={strings('card.view_pin.title')}
      goBack={navigation.goBack}
      testID={ids.BOTTOM_SHEET}
      footer={
        hasFailed ? (
          <Button isFullWidth onPress={load}>
            {strings('card.try_again')}
          </Button>
        ) : undefined
      }
    >
      <CardScreenshotDeterrent />
      <Text color={TextColor.TextAlternative} twClassName="pb-4">
        {hasFailed
          ? error
            ? getCardProviderErrorMessage(error)
            : strings('card.view_pin.no_picture')
          : strings('card.view_pin.description')}
      </Text>
      {hasFailed ? null : (
        <View style={tw('h-24 justify-center')}>
          {isDrawn ? null : <Skeleton height={64} testID={ids.PIN_IMAGE_SKELETON} />}
          {imageUrl ? (
            <Image
              source={{ uri: imageUrl }}
              resizeMode="contain"
              accessibilityLabel={strings('card.view_pin.title')}
              onLoad={() => setIsDrawn(true)}
              onError={() => setHasNoPicture(true)}
              style={{ width: '100%', height: isDrawn ? 96 : 1, opacity: isDrawn ? 1 : 0 }}
              testID={ids.PIN_IMAGE}
            />
          ) : null}
        </View>
      )}
    </TitledSheet>
  );
}
