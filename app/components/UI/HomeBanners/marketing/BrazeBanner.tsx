import {
  ButtonIcon,
  ButtonIconSize,
  FontWeight,
  ImageOrSvg,
  Skeleton,
  Text,
  TextColor,
  TextVariant,
  Touchable,
  useTailwind,
} from '@nembra/design-system';
import { cleanLabel } from '@nembra/primitives';
import { View } from 'react-native';
import { type HomepageSectionProps, HomepageSectionWrapper } from '~/components/UI/Homepage';
import { BuildConstants } from '~/constants/BuildConstants';
import { BRAZE_BANNER_WALLET_HOME_PLACEMENT_ID } from '~/constants/banners';
import { handleDeeplink } from '~/core/DeeplinkManager';
import type { BannerRecord } from '~/core/Marketing';
import { isAllowedBrazeDeeplink } from '~/core/Marketing';
import { strings } from '~/locales/i18n';
import { BRAZE_BANNER_TEST_IDS as ids } from '../testIds';
import { BANNER_PROPS, getRawStringOrImageProp, getRawStringProp } from './rawProps';
import { useBrazeBanner } from './useBrazeBanner';

/** Fits the longest banner, so that the reserved space never changes. */
export const BANNER_HEIGHT = 96;
export const BANNER_IMAGE_SIZE = 72;
const LONGEST_BODY = 200;

/** The marketing service's banner on the home. */
export function BrazeBanner({ section }: { section: HomepageSectionProps }) {
  const { status, banner, dismiss } = useBrazeBanner(BRAZE_BANNER_WALLET_HOME_PLACEMENT_ID);
  return (
    <HomepageSectionWrapper
      {...section}
      enabled={status !== 'empty'}
      viewed
      isLoading={status === 'skeleton'}
      isEmpty={status === 'empty'}
      itemCount={banner ? 1 : 0}
      analyticsName="marketing_banner"
    >
      {banner ? (
        <Card banner={banner} dismiss={dismiss} />
      ) : (
        <View testID={ids.SKELETON}>
          <Skeleton height={BANNER_HEIGHT} twClassName="w-full rounded-2xl" />
        </View>
      )}
    </HomepageSectionWrapper>
  );
}

function Card({ banner, dismiss }: { banner: BannerRecord; dismiss: () => void }) {
  const tw = useTailwind();
  const title = cleanLabel(getRawStringProp(banner, BANNER_PROPS.TITLE) ?? '');
  const body = cleanLabel(getRawStringProp(banner, BANNER_PROPS.BODY) ?? '', LONGEST_BODY);
  const image = getRawStringOrImageProp(banner, BANNER_PROPS.IMAGE);
  const cta = cleanLabel(getRawStringProp(banner, BANNER_PROPS.CTA) ?? '');
  const link = getRawStringProp(banner, BANNER_PROPS.LINK);
  const isLeading = isAllowedBrazeDeeplink(link);

  return (
    <View testID={ids.CONTAINER}>
      <View style={[tw('flex-row rounded-2xl bg-section'), { minHeight: BANNER_HEIGHT }]} testID={ids.CARD}>
        <Touchable
          isDisabled={!isLeading}
          onPress={() => link && handleDeeplink(link, BuildConstants.DEEPLINKS.ORIGIN_CAROUSEL)}
          style={tw('flex-1 flex-row items-center gap-3 rounded-2xl py-2 pl-4')}
          pressedStyle={tw('opacity-50')}
          testID={ids.PRESSABLE}
        >
          {image && /^(https?:|data:image\/)/i.test(image) ? (
            <View testID={ids.IMAGE} aria-hidden>
              <ImageOrSvg src={{ uri: image }} width={BANNER_IMAGE_SIZE} height={BANNER_IMAGE_SIZE} />
            </View>
          ) : null}
          <View style={tw('flex-1')}>
            {title ? (
              <Text variant={TextVariant.BodySm} fontWeight={FontWeight.Medium} numberOfLines={1} testID={ids.TITLE}>
                {title}
              </Text>
            ) : null}
            <Text variant={TextVariant.BodyXs} color={TextColor.TextAlternative} numberOfLines={2} testID={ids.BODY}>
              {body}
            </Text>
            {cta && isLeading ? (
              <Text
                variant={TextVariant.BodyXs}
                fontWeight={FontWeight.Medium}
                color={TextColor.PrimaryDefault}
                numberOfLines={1}
                testID={ids.CTA}
              >
                {cta}
              </Text>
            ) : null}
          </View>
        </Touchable>
        <ButtonIcon
          iconName="Close"
          size={ButtonIconSize.Sm}
          accessibilityLabel={strings('banner.dismiss', { title: title || body })}
          onPress={dismiss}
          twClassName="m-2"
          testID={ids.DISMISS_BUTTON}
        />
      </View>
    </View>
  );
}
