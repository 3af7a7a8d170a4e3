import {
  ButtonIcon,
  ButtonIconSize,
  FontWeight,
  Text,
  TextColor,
  TextVariant,
  Touchable,
  useTailwind,
} from '@nembra/design-system';
import { Image, View } from 'react-native';
import { networkImages } from '~/images/networks';
import { strings } from '~/locales/i18n';
import { ROBINHOOD_BANNER_DISMISS_TEST_ID, ROBINHOOD_BANNER_TEST_ID } from '../testIds';
import { type RobinhoodBannerSurface, useRobinhoodBanner } from './useRobinhoodBanner';

/** Advertises the tokens of a partner's network, until the user hides it on this screen. */
export function RobinhoodBanner({ surface }: { surface: RobinhoodBannerSurface }) {
  const tw = useTailwind();
  const { shouldShow, dismiss, handlePress } = useRobinhoodBanner(surface);
  if (!shouldShow) return null;
  // The close button is outside the pressable area, not nested in it.
  return (
    <View style={tw('my-2 flex-row items-start rounded-2xl bg-muted')} testID={ROBINHOOD_BANNER_TEST_ID}>
      <Touchable
        onPress={handlePress}
        style={[tw('flex-1 flex-row items-center gap-4 rounded-2xl p-4'), { minHeight: 72 }]}
        pressedStyle={tw('bg-background-muted-pressed')}
        testID={`${ROBINHOOD_BANNER_TEST_ID}-open`}
      >
        <View style={tw('h-10 w-10 items-center justify-center overflow-hidden rounded-full')}>
          <Image source={networkImages.robinhood} style={{ width: 48, height: 48 }} />
        </View>
        <View style={tw('flex-1')}>
          <Text fontWeight={FontWeight.Medium}>{strings('trending.banner.title')}</Text>
          <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
            {strings('trending.banner.text')}
          </Text>
        </View>
      </Touchable>
      <ButtonIcon
        iconName="Close"
        size={ButtonIconSize.Sm}
        accessibilityLabel={strings('trending.banner.dismiss')}
        onPress={dismiss}
        twClassName="m-3"
        testID={ROBINHOOD_BANNER_DISMISS_TEST_ID}
      />
    </View>
  );
}
