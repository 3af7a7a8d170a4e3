import {
  ButtonIcon,
  ButtonIconSize,
  FontWeight,
  Text,
  TextColor,
  TextVariant,
  Touchable,
  useIsTextEnlarged,
  useTailwind,
  useTextScale,
} from '@nembra/design-system';
import { useEffect, useEffectEvent } from 'react';
import { Animated, StyleSheet, View } from 'react-native';
import { strings } from '~/locales/i18n';
import { CarouselTestIds as ids } from '../testIds';
import { ANIMATION_TIMINGS, type CardValues, useTransitionToEmpty } from './animations';
import type { CarouselSlide } from './slides';

const CARD_HEIGHT = 88;
/** The part of the next card that is visible below the top one. */
export const PEEK = 8;

type StackCardProps = {
  slide: CarouselSlide;
  values: CardValues;
  /** Without handlers the card lies below another one. */
  onPress?: () => void;
  onDismiss?: () => void;
};

export function StackCard({ slide, values, onPress, onDismiss }: StackCardProps) {
  const tw = useTailwind();
  const height = useCardHeight();
  const numberOfLines = useIsTextEnlarged() ? 2 : 1;
  const title = slide.title();
  const isBelow = !onPress;
  return (
    <Animated.View
      aria-hidden={isBelow}
      style={[
        tw(`flex-row rounded-2xl ${isBelow ? 'bg-muted' : 'bg-section'}`),
        isBelow && StyleSheet.absoluteFill,
        { height, pointerEvents: isBelow ? 'none' : 'auto' },
        { opacity: values.opacity, transform: [{ translateY: values.offset }, { scale: values.scale }] },
      ]}
    >
      <Touchable
        isDisabled={isBelow}
        onPress={onPress}
        style={tw('flex-1 justify-center gap-1 rounded-2xl px-4')}
        pressedStyle={tw('opacity-50')}
        testID={isBelow ? undefined : ids.SLIDE(slide.id)}
      >
        <Text fontWeight={FontWeight.Medium} numberOfLines={numberOfLines}>
          {title}
        </Text>
        <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative} numberOfLines={2}>
          {slide.description()}
        </Text>
      </Touchable>
      {onDismiss ? (
        <ButtonIcon
          iconName="Close"
          size={ButtonIconSize.Sm}
          accessibilityLabel={strings('banner.dismiss', { title })}
          onPress={onDismiss}
          twClassName="m-2"
          testID={ids.DISMISS(slide.id)}
        />
      ) : null}
    </Animated.View>
  );
}

/** The final card. It is visible for a moment, and then collapses. */
export function StackCardEmpty({ onFolded }: { onFolded: () => void }) {
  const tw = useTailwind();
  const cardHeight = useCardHeight();
  const { opacity, height, fold } = useTransitionToEmpty(cardHeight);
  const tell = useEffectEvent(onFolded);
  useEffect(() => {
    const timer = setTimeout(
      () =>
        fold().then(
          () => tell(),
          () => {},
        ),
      ANIMATION_TIMINGS.EMPTY_STATE_IDLE_TIME,
    );
    return () => clearTimeout(timer);
  }, [fold]);
  return (
    <Animated.View style={{ height, opacity, overflow: 'hidden' }} testID={ids.EMPTY}>
      <View style={[tw('items-center justify-center rounded-2xl bg-section'), { height: cardHeight }]}>
        <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
          {strings('banner.all_done')}
        </Text>
      </View>
    </Animated.View>
  );
}

/** Height of a card. Enlarged text needs two lines for each line of text. */
function useCardHeight(): number {
  const scale = useTextScale();
  return useIsTextEnlarged() ? CARD_HEIGHT * (1 + scale) - 44 : CARD_HEIGHT;
}
