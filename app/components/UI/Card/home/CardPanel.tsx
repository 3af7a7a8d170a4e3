/*
 * Draws the card's face in one of two states, closed or with its details, and leaves the switch
 * between them to useCardDetailsToggle. That hook hands back the details either as text in secrets
 * or as a picture in imageUrl, and either one replaces the drawing, the kind and the last four
 * digits. The one button calls toggleCardDetails for showing as well as hiding. When the picture
 * has loaded or failed, the panel must report it through onImageEnd, because the hook keeps
 * isLoading true until then.
 */
import type { CardDetails } from '@nembra/card-controller';
import { CardStatus, CardType } from '@nembra/card-controller';
import {
  FontWeight,
  HelpText,
  HelpTextSeverity,
  Icon,
  IconSize,
  Spinner,
  Text,
  TextVariant,
  Touchable,
  useTailwind,
} from '@nembra/design-system';
import { Image, StyleSheet, useWindowDimensions, View } from 'react-native';
import { strings, type TextKey } from '~/locales/i18n';
import { ShimmerBand, useShimmerSweep } from '../limit/Shimmer';
import { CardScreenshotDeterrent } from '../signIn/CardScreenshotDeterrent';
import { getCardProviderErrorMessage } from '../signIn/getCardProviderErrorMessage';
import { CardHomeSelectors as ids } from '../testIds';
import { CardImage } from './CardImage';
import { DetailField } from './DetailField';
import { CARD_FACE, useCardDetailsToggle } from './useCardDetailsToggle';

/**
 * The full Record makes the compiler demand a label for each card type, so a new type cannot be
 * left without one.
 */
const TYPES: Record<CardType, TextKey> = {
  [CardType.VIRTUAL]: 'card.types.virtual',
  [CardType.PHYSICAL]: 'card.types.physical',
  [CardType.METAL]: 'card.types.metal',
};
/**
 * Partial, because a status without an entry here simply adds no words to the card's kind.
 */
const STATUSES: Partial<Record<CardStatus, TextKey>> = {
  [CardStatus.FROZEN]: 'card.statuses.frozen',
  [CardStatus.BLOCKED]: 'card.statuses.blocked',
  [CardStatus.PENDING]: 'card.statuses.pending',
};
const WHITE = { color: '#FFFFFF' };

/** Shows the card and, on request, its details. */
export function CardPanel({ card }: { card: CardDetails }) {
  const tw = useTailwind();
  const { toggleCardDetails, isLoading, secrets, imageUrl, error, onImageEnd } = useCardDetailsToggle();
  // The details count as shown in either form. This one flag swaps the drawing for the screenshot
  // deterrent, empties the heading, and turns the button from show to hide.
  const isShown = secrets !== undefined || imageUrl !== undefined;
  const statusKey = STATUSES[card.status];
  // A frozen virtual card gives the virtual label, a dot and the frozen label. For a status
  // without a label, statusKey is undefined, and the filter drops it so that no dot is left
  // hanging at the end.
  const kind = [strings(TYPES[card.type]), statusKey && strings(statusKey)].filter(Boolean).join(' · ');

  // Later children lie over earlier ones: drawing or deterrent, sweep, picture, then words and
  // button. The last layer covers the whole face, so box-none lets touches beside its children
  // through. The picture's bottom margin of 64 keeps it clear of the button. The height follows
  // from the width: a face 340 wide is about 216 high.
  return (
    <View style={tw('gap-2')}>
      <View style={{ aspectRatio: 851 / 540, backgroundColor: CARD_FACE, borderRadius: 12, overflow: 'hidden' }}>
        {isShown ? <CardScreenshotDeterrent /> : <CardImage type={card.type} status={card.status} />}
        {isLoading ? <Sweep /> : null}
        {imageUrl ? (
          <Image
            source={{ uri: imageUrl }}
            resizeMode="contain"
            accessibilityLabel={strings('card.card_home.details_picture')}
            onLoad={() => onImageEnd(true)}
            onError={() => onImageEnd(false)}
            style={[StyleSheet.absoluteFill, { margin: 20, marginBottom: 64 }]}
            testID={ids.DETAILS_IMAGE}
          />
        ) : null}
        <View style={[StyleSheet.absoluteFill, tw('justify-between p-6')]} pointerEvents="box-none">
          {secrets ? (
            <View style={tw('gap-4')}>
              <DetailField label={strings('card.card_home.number')} value={secrets.number} testID="card-number" />
              <View style={tw('flex-row gap-8')}>
                {secrets.expiry ? (
                  <DetailField label={strings('card.card_home.expiry')} value={secrets.expiry} />
                ) : null}
                {secrets.code ? <DetailField label={strings('card.card_home.code')} value={secrets.code} /> : null}
              </View>
            </View>
          ) : (
            <Text variant={TextVariant.HeadingMd} maxFontSizeMultiplier={1.2} style={WHITE}>
              {isShown ? '' : 'Vornel'}
            </Text>
          )}
          {/* Long or enlarged words wrap the button below the card's kind, which would otherwise break between letters. */}
          <View style={tw('flex-row flex-wrap items-end justify-between gap-x-4 gap-y-1')} pointerEvents="box-none">
            <View style={tw('shrink')}>
              {isShown ? null : (
                <>
                  <Text
                    variant={TextVariant.BodySm}
                    maxFontSizeMultiplier={1.2}
                    style={{ color: 'rgba(255, 255, 255, 0.7)' }}
                  >
                    {kind}
                  </Text>
                  {card.lastFour ? (
                    <Text
                      fontWeight={FontWeight.Medium}
                      maxFontSizeMultiplier={1.2}
                      accessibilityLabel={strings('card.card_home.ends_with', { digits: card.lastFour })}
                      style={WHITE}
                    >
                      {`••••  ${card.lastFour}`}
                    </Text>
                  ) : null}
                </>
              )}
            </View>
            <Touchable
              onPress={toggleCardDetails}
              drawnSize={24}
              accessibilityState={{ busy: isLoading }}
              style={tw('ml-auto flex-row items-center gap-2')}
              testID={ids.DETAILS_BUTTON}
            >
              {isLoading ? (
                <Spinner spinnerIconProps={{ style: WHITE }} />
              ) : (
                <Icon name={isShown ? 'EyeSlash' : 'Eye'} size={IconSize.Md} style={WHITE} />
              )}
              <Text
                variant={TextVariant.BodySm}
                fontWeight={FontWeight.Medium}
                maxFontSizeMultiplier={1.2}
                style={WHITE}
              >
                {strings(isShown ? 'card.card_home.hide_details' : 'card.card_home.show_details')}
              </Text>
            </Touchable>
          </View>
        </View>
      </View>
      {error ? <HelpText severity={HelpTextSeverity.Danger}>{getCardProviderErrorMessage(error)}</HelpText> : null}
    </View>
  );
}

/** A light that passes over the card during a request to the issuer. */
function Sweep() {
  // The window's width is known without measuring the face, and the face's hidden overflow cuts
  // off whatever part of the band lies outside it.
  const { width } = useWindowDimensions();
  // The hook and the band get the same width, so the movement is worked out for the band that is
  // really drawn.
  const animatedStyle = useShimmerSweep({ width, bandWidth: SWEEP_WIDTH });
  return <ShimmerBand bandWidth={SWEEP_WIDTH} animatedStyle={animatedStyle} colors={SWEEP_COLORS} />;
}

/**
 * Sweep reads these two constants only when it renders, after the module has been evaluated, so
 * they may stand below it.
 */
const SWEEP_WIDTH = 120;
/**
 * Clear at both ends and faintly white in the middle, which gives the band soft edges.
 */
const SWEEP_COLORS = ['rgba(255, 255, 255, 0)', 'rgba(255, 255, 255, 0.16)', 'rgba(255, 255, 255, 0)'];
